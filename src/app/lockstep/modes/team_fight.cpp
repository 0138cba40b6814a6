/*
 * Creates the heroes of a room's members, who fight on one side, and then places them, passes on
 * their attributes, revives the fallen and leaves the fight. InitLogic stores the member list and
 * makes the heroes from it; the later methods work on Actors() and on BattleBase::Cur->PlayerSelf.
 * Attributes go a roundabout way: SendSelfPlayerAttrSync only queues them as a command, and
 * RecvPlayerAttrSync writes them to the hero of the given uid. Watching, reviving and
 * GetMainPlayer share curWatchPlayer. Seats follow from the order of the lists, so that order has
 * to be the same for all clients.
 */
#include "app/lockstep/modes/team_fight.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/modes/battle_processes.h"
#include "app/root/game_global.h"
#include "app/ui/world/ui_bridge.h"
#include "app/vfx/particle_collector.h"
#include "config/messages.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "lock_step.pb.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "net/rest/http_handles.h"

namespace zarn {

namespace {

// Index into m_MPs of the value that is sent as Mp.
constexpr int32_t mpSlot = 3;

// Where the ground goes on and no wall is between; otherwise where he stands himself.
Fp2 PlaceBeside(const Ptr<PlayerObj>& mate, Fp way) {
  const Fp2 from = mate->PositionFp();
  Fp2 place = from + Fp2(way, ActorDefine::ActorStepUpHeight);
  // The wall test covers the sideways way only, from where the mate stands.
  const bool isFree = !ActorUtil::CheckActorDeltaMoveCollision(mate, {way, 0}, mate->ActorPosition->SceneSolidLayerMask);
  // The search begins one step up above the mate and reaches over step up plus step down, so
  // ground a little higher or lower than his still counts.
  const bool hasGround = BattleUtils::SnapToGround(place, ActorDefine::ActorStepUpHeight + ActorDefine::ActorStepDownHeight);
  return isFree && hasGround ? place : from;
}

// A value that is there already is replaced, and yet told once more.
void Merge(::FightExDataAttrSync& sync, ::EAttrType type, Fp value) {
  for (::FightExDataAttrFp& one : *sync.mutable_attrs()) {
    if (one.type() == type) one.set_value(value.value);
  }
  ::FightExDataAttrFp& added = *sync.add_attrs();
  // RecvPlayerAttrSync writes the entries in their order, so the last of a type wins. Here both
  // hold the same value, and the repetition changes nothing.
  added.set_type(type);
  added.set_value(value.value);
}

}  // namespace

TeamFight::TeamFight() : m_syncAttrCached(std::make_unique<::FightExDataAttrSync>()) {}
// Defined here and not in the header, since the unique_ptr needs the complete FightExDataAttrSync
// to destroy it.
TeamFight::~TeamFight() = default;

// The list and the uid have to be stored before CreateAllPlayer: it walks the list, and
// CreateMember finds the own hero by comparing uids.
void TeamFight::InitLogic(uint64_t selfUid, const List<Ref<PvpNetPlayerInfo>>& playerList) {
  if (const auto boxes = BoxesManager2D::Instance()) boxes->PreCreateBox(BoxesManager2D::OnlineCount);
  BattleBase::Cur->EnterStage(BattleBase::Cur->BattleContextBase, nullptr);
  m_playerList = playerList;
  m_selfUid = selfUid;
  CreateAllPlayer();
}

// The place in m_playerList becomes the member's index, and with it his place beside the born
// position.
void TeamFight::CreateAllPlayer() {
  BattleBase::Cur->m_ActorUniqueIdGen = firstActorId;  // all clients number them alike
  for (size_t i = 0; i < m_playerList.size(); ++i) CreateMember(static_cast<int32_t>(i), *m_playerList[i]);
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  const bool isAwaited = clock && clock->m_fightReconnectData;  // by somebody who doesn't know yet how the others stand
  int number = 0;
  for (const Ptr<PlayerObj>& hero : Actors()) {
    WarnLockstep("玩家{0} 血量 = {1}", ++number, static_cast<float>(hero->Attr->HP()));
    ShowHealthAbove(*hero);
    // A netState other than 0 means the member has left. While reconnect data is waiting,
    // everybody but the own hero is hidden as well.
    if (hero->netState != 0 || (isAwaited && hero != BattleBase::Cur->PlayerSelf)) Hide(*hero);
  }
  DrawInFront(BattleBase::Cur->PlayerSelf);
  LetCameraFollow(BattleBase::Cur->PlayerSelf, true);
  TellScripts("FesActorPotentialChanged");
}

void TeamFight::CreateMember(int32_t index, const PvpNetPlayerInfo& member) {
  const int32_t heroId = member.heroId == 0 ? usualHero : member.heroId;
  const Ref<PlayerObj> hero(CreatePlayer(heroId, {}, "stand", PvpDefine::GetSkinName(heroId, member.skinId)));
  // Without a config row for the hero id the member gets no hero; the others keep their indices
  // all the same.
  if (!hero) return;
  const bool isSelf = member.playerUid == m_selfUid;
  if (isSelf) {
    // CreateAllPlayer reads PlayerSelf after its loop, for the drawing order and the camera.
    BattleBase::Cur->PlayerSelf = hero;
    const auto particles =
        hero->ActorModel ? hero->ActorModel->GetComponentInChildren<Moxa::VFX::ParticleCollector>() : nullptr;
    if (particles) particles->SetTag("actor");
    DescribeOwnHero(heroId);
  }
  hero->Attr->SetShieldToMax();
  hero->Faction = static_cast<int32_t>(ActorFaction::Player);
  InstallPVPActor(index, member.GetPlayerName(), member.playerUid, hero);
  hero->netIndex = member.index;
  hero->netState = member.netState;
  // Runs once uid, netIndex and netState are set, so an override can rely on them, and before the
  // hero gets his place.
  PrepareHero(*hero);
  Place(*hero, GetBornPosition(index), 1);
  InitSkills(*hero);
  BeginFight(*hero);
}

// Who has left stays, but dead and unseen.
void TeamFight::Hide(PlayerObj& hero) {
  hero.Attr->HPClamp = {};
  hero.Attr->SetHP(0);
  // Setting the HP is followed by the death itself, called by hand, so the hero counts as fallen
  // from here on.
  hero.OnHPZero(false, false, {});
  hero.SetRenderActive(false);
}

// Whoever comes back to the fight has made all heroes anew. So nobody may keep what one has been through, not even of those
// who have left.
void TeamFight::RenewHeroes() {
  // The heroes are revived where they are, put back to their born positions and the battle is
  // reset; only then is each one's state built up again, in the same order for all. Whoever has
  // left goes through all of it too and is hidden at the very end.
  const List<Ptr<PlayerObj>> heroes = Actors();
  for (const Ptr<PlayerObj>& hero : heroes) hero->Revive(hero->PositionFp());
  BattleStart();  // nobody hangs in the air any more
  BattleUtils::TeamBattleFullResetBattle();
  for (const Ptr<PlayerObj>& hero : heroes) {
    // Base attributes come first, then what buffs add, and the shield last, as its maximum is to
    // be that of the finished attributes.
    hero->Attr->InitAttr(&hero->ActorSettings->Attr);
    hero->Attr->RefreshWithBuffAttr(&hero->BuffMgr->BuffAttr);
    hero->Attr->SetShieldToMax();
    // The HP remembered from before would otherwise differ from the new one and look like a
    // change.
    hero->m_LastUpdateHP = hero->Attr->HP();
    TagHero(*hero);
    PrepareHero(*hero);
    InitSkills(*hero);
    hero->SetRenderActive(true);
    if (hero->netState != 0) Hide(*hero);
  }
}

Ptr<PlayerObj> TeamFight::CreatePlayer(int32_t heroID, Fp2 bornPos, const std::string& bornAction,
                                       const std::string& skinName) {
  const Ref<HeroConfigFixedPointWrap> row = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(heroID);
  if (!row) return {};
  const auto settings = MakeOwn<ActorSettings>();
  FillSettings(*settings, heroID, bornPos, bornAction, skinName);
  settings->Attr.InitFromHeroIdAndAttrBaseSet(heroID, nullptr);
  // Written after InitFromHeroIdAndAttrBaseSet, so these two replace whatever it has put there.
  settings->Attr.BaseAttr[EAttrType::Hp] = 1;
  settings->Attr.BaseAttr[EAttrType::San] = 100;
  return MakeHero(row->LogicRes(), settings);
}

// Without a marker the result is the zero point for every index. Otherwise each index stands one
// unit further along x: index 2 is at the marker's x + 2. The ground is measured under the marker
// only, before that shift.
Fp2 TeamFight::GetBornPosition(int32_t index) {
  const Ptr<GameObject> marker = GameObject::Find(BattleDefine::BornPositionName);
  if (!marker) return {};
  const Ptr<TransformFixed> fixed = marker->GetComponent<TransformFixed>();  // none in the room where players wait
  Fp2 position = fixed ? fixed->globalPos.xy() : PvpDefine::GetFp2Safe(marker->transform().position().XY());
  const Fp height = BattleUtils::GroundHeight(position);
  // Lowers the point to the ground plus a small margin: with y = 5 and a height of 2 it becomes 3
  // + margin. A height of zero or less leaves y alone.
  if (height > Fp::Zero) position.y = position.y - height + ActorDefine::ActorCharactorControllerGenericMargin;
  return position + Fp2(index, 0);
}

void TeamFight::UpdatePVPLogic(Fp dt) {
  if (const auto clock = LockStepManager::Instance()) clock->UpdateLoadingLogic(dt);
}

// Nobody sees him glide there.
void TeamFight::Bring(PlayerObj& hero, Fp2 place) {
  // The visual object forgets its past before the hero is moved, and is updated with a time of 0
  // afterwards, so smoothing has no old place to start from.
  const Ptr<VisualObject> seen = hero.SmoothObject;
  if (seen) seen->Forget();
  Place(hero, place, 1);
  if (const auto smoothing = VisualManager::Instance()) smoothing->UpdateVisualObject(seen, 0);
}

void TeamFight::BattleStart() {
  const List<Ptr<PlayerObj>> heroes = Actors();
  // Seats are counted in Actors() here, while CreateMember counts in m_playerList.
  for (size_t i = 0; i < heroes.size(); ++i) Bring(*heroes[i], GetBornPosition(static_cast<int32_t>(i)));
  if (const Ptr<CameraDirector> camera = BattleBase::Cur->CameraDirector()) camera->TeleportToTarget();
}

// Bit n of staying keeps the hero in seat n of Actors() where he is: 5, binary 101, leaves seats 0
// and 2 alone. The fallen are not moved either. The first one brought stands at place itself, and
// the others are placed relative to him.
void TeamFight::GatherAt(Fp2 place, int32_t staying) {
  Ptr<PlayerObj> first;
  Fp way;
  const List<Ptr<PlayerObj>> heroes = Actors();
  for (size_t seat = 0; seat < heroes.size(); ++seat) {
    const Ptr<PlayerObj>& hero = heroes[seat];
    if (hero->Attr->IsHPZero() || (staying >> seat & 1) != 0) continue;
    Bring(*hero, first ? PlaceBeside(first, way) : place);
    if (!first) first = hero;
    // With r for roomForNames, way runs 0, r, -r, 2r, -2r. From a positive value it changes sides;
    // from zero or a negative one it changes sides and adds r, as in r - (-r) = 2r.
    way = way > Fp::Zero ? -way : GamePlay::roomForNames - way;  // right, left, and further on
  }
  if (const Ptr<CameraDirector> camera = BattleBase::Cur->CameraDirector()) camera->TeleportToTarget();
}

Ptr<PlayerObj> TeamFight::GetMainPlayer() const {
  // A watched mate comes before the own hero, until ReviveAllPlayer clears him.
  if (curWatchPlayer) return curWatchPlayer;
  return BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
}

// ---- Attributes travel inside the frames, so all clients change them in the same step

void TeamFight::SendSelfPlayerAttrSync(Ptr<ActorAttrBaseSet> attrBase, bool mergeSelfPlayerHpMp) {
  // Nothing changes on the own hero here; the values only take effect through RecvPlayerAttrSync.
  // attrBase must not be null.
  const Ptr<PlayerObj> self = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  const auto queue = PVP::InputManager::Instance();
  if (!self || !queue) return;
  ::FightExDataAttrSync& sync = *m_syncAttrCached;
  // The message object is reused from call to call, so what the last one left has to go first.
  sync.clear_attrs();
  for (int32_t type = 0; type < ::EAttrType_Max; ++type) {
    const Fp value = (*attrBase)[static_cast<EAttrType>(type)];
    // Zeros aren't sent. For a type that is missing, the receiver keeps the value from the hero's
    // config.
    if (value == Fp::Zero) continue;
    ::FightExDataAttrFp& added = *sync.add_attrs();
    added.set_type(static_cast<::EAttrType>(type));
    // The raw fixed-point number travels, and Fp::RawFp restores it bit for bit, so no client
    // rounds differently.
    added.set_value(value.value);
  }
  if (mergeSelfPlayerHpMp) {
    Merge(sync, ::EAttrType_Hp, self->Attr->HPR());
    Merge(sync, ::EAttrType_Mp, self->Attr->m_MPs[mpSlot]);
    if (SyncsFlasks()) Merge(sync, ::EAttrType_HealthFlaskUseCount, self->Attr->m_HealthFlaskUseCount);
  }
  const std::string bytes = ProtoExtension::ByteString(sync);
  queue->AddExDataCmd(::FightExDataType_AttrSync, {bytes.begin(), bytes.end()});
}

void TeamFight::RecvPlayerAttrSync(uint64_t uid, const ::FightExDataAttrSync& attrFp) {
  const auto actors = PVP::ActorManager::Instance();
  const Ptr<ActorPVP> actor = actors ? actors->GetActorByPlayerID(uid) : nullptr;
  if (!actor || !actor->m_playerObj) return;
  PlayerObj& hero = *actor->m_playerObj;
  const auto attr = MakeOwn<ActorCreateAttr>();
  // Starts from the hero's config and not from his present attributes, so each message describes
  // the whole set and doesn't build on earlier ones.
  attr->BaseAttr.InitFromHeroConfig(hero.BaseID());
  for (const ::FightExDataAttrFp& one : attrFp.attrs()) {
    const bool exists = one.type() >= 0 && one.type() < ::EAttrType_Max;  // it is a peer's word
    if (exists) attr->BaseAttr[static_cast<EAttrType>(one.type())] = Fp::RawFp(one.value());
  }
  hero.Attr->InitAttr(attr);
}

// ---- Those who have fallen, and those who leave

bool TeamFight::ChangeWatchPlayer() {
  WarnLockstep("ChangeWatchPlayer");
  const Ptr<PlayerObj> self = BattleBase::Cur->PlayerSelf;
  // Only a fallen player may watch. He can't pick himself below, since heroes without HP are
  // passed over.
  if (!self || !self->Attr->IsHPZero()) return false;
  for (const Ptr<PlayerObj>& mate : Actors()) {
    if (mate->Attr->IsHPZero() || mate->Faction != self->Faction) continue;
    curWatchPlayer = mate;
    if (mate->EffectMgr()) mate->EffectMgr()->UseTeamMateFxLod = false;
    LetCameraFollow(mate, false);
    return true;
  }
  // Nobody is left to watch; curWatchPlayer and the camera stay as they were.
  return false;
}

List<Ptr<PlayerObj>> TeamFight::ReviveAllPlayer() {
  const auto clock = LockStepManager::Instance();
  if (clock && clock->m_fightReconnectData) {
    WarnLockstep("m_fightReconnectData");
    return {};
  }
  List<Ptr<PlayerObj>> fallen, revived;
  Ptr<PlayerObj> standing;
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> hero = actor ? actor->AsPlayer() : nullptr;
    // Keeps only main heroes who are their own root caster, so nothing that belongs to another
    // caster is revived.
    if (!hero || hero->PlayerObjType != PlayerObjType::MainHero || hero->RootCaster() != hero) continue;
    if (hero->Attr->IsHPZero()) fallen.push_back(hero);
    else standing = hero;
  }
  // Somebody has to stand, as the fallen rise beside him. If several do, the last in the list is
  // taken.
  if (!standing) return {};
  // Standing at x = 3 with the born position at x = 10, the fallen rise to his right, at 3 + r, 3
  // + 2r and so on, r being roomForNames; from x = 10 onwards they rise to his left.
  const bool isLeft = standing->PositionFp().x < GetBornPosition(0).x;
  const Fp next = isLeft ? GamePlay::roomForNames : -GamePlay::roomForNames;  // where there is more room
  Fp way;
  for (const Ptr<PlayerObj>& hero : fallen) {
    // Skipped before way grows, so those who have left take up no place in the row.
    if (hero->netState != 0) {
      hero->SetRenderActive(false);
      continue;
    }
    way += next;
    hero->Revive(PlaceBeside(standing, way));
    revived.push_back(hero);
    if (hero != BattleBase::Cur->PlayerSelf) continue;
    // The own hero is back, so GetMainPlayer returns him again and the camera follows him.
    curWatchPlayer = nullptr;
    LetCameraFollow(hero, false);
  }
  return revived;
}

void TeamFight::QuitFight(int32_t type) {
  constexpr int32_t withoutNotice = 2;
  FSPDebuger::EndTrack();
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  // The goodbye has to come before SendQuitLockstep, which ends the part in the fight.
  if (type != withoutNotice) SayGoodbye();
  if (clock) clock->SendQuitLockstep();
  if (IsKeptByServices(clock && clock->IsActive())) RequestDelPveDisconnectInfo();
  // A replay stops here: the game isn't marked as over, the scene isn't left and scripts aren't
  // told.
  if (clock && clock->m_isReplay) return WarnLockstep("Replay QuitFight");
  if (clock) clock->m_isGameOver = true;
  LeaveScene();
  TellScripts("QuitToLobby", std::to_string(type));
  if (GameGlobal::DebugMode) return;
  EvalInScripts(Format("require('GamePlay/Battle/BattleJsExternCall').ErrorQuitToLobby('{0}');", Name()), "chunk");
}

// The service keeps the fight for whoever may come back to it.
void TeamFight::RequestDelPveDisconnectInfo() {
  // The request runs on the scene, so without one nothing is sent. Nobody waits for the answer:
  // QuitFight goes on at once.
  const Ptr<Moxa::Core::DelegatedBehaviour> scene = Scene();
  const auto request =
      scene ? Moxa::Network::DelegatedBehaviourHttpEx::Request(*scene, "world", "/DelPveFightField/", true) : nullptr;
  if (!request) return;
  request->Perform(
      Moxa::Network::Rest::Method::POST, {}, [](auto) { WarnLockstep("DelPveFightField"); }, [](auto) { return true; });
}

}  // namespace zarn
