/*
 * Creates and dresses the heroes of the waiting room. CreateNetPlayer picks a hero id, has
 * CreatePlayerPvP build the hero, and gives it skins, interaction and the player's id, by which
 * FindPlayer finds it later. A peer's hero then goes through InitNetPlayer, which hides it, and is
 * shown by ActivePlayer when its first position arrives. Skins and colours come from config
 * tables, and ids sent by peers are looked up there before use, except the hero id with PveTest.
 */
#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_settings.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/lockstep/modes/team_fight.h"
#include "app/lockstep/waiting/pvp_wait_logic.h"
#include "app/lockstep/waiting/scene_wait.h"
#include "app/scripts/actors/avatar.h"
#include "app/ui/world/ui_bridge.h"
#include "config/xlsx/avatar_skin_conf.h"
#include "config/xlsx/skin_color.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "engine/core/number.h"
#include "orvane/zarn/client/client.pb.h"

// The heroes in the room where players wait.
namespace zarn {

OrderedMap<std::string, int32_t> PvpWaitLogic::TapeLightSlotIdxMap;

namespace {

// Used for a member that names no hero or an unknown one.
constexpr int32_t heroOfStrangers = 1002;

// Peers may name a hero that isn't there.
int32_t KnownHero(int32_t wanted) {
  using XlsxFixedPoint::Xlsx;
  // A hero needs a row in both tables, for its attributes and for its config; 0 means that none
  // was named.
  const bool isThere =
      wanted != 0 && Xlsx::BaseActorAttrConfFixedPoint().Get(wanted) && Xlsx::HeroConfigFixedPoint().Get(wanted);
  return isThere ? wanted : heroOfStrangers;
}

std::vector<uint32_t> SkinsOf(const PvpWaitLogic::Member& member) {
  return {member->avatar().skins().begin(), member->avatar().skins().end()};
}

}  // namespace

Ptr<PlayerObj> PvpWaitLogic::FindPlayer(const std::string& id) const {
  if (!BattleBase::Cur) return {};
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor ? actor->AsPlayer() : nullptr;
    // Inactive heroes are passed over even if the id fits, so one that has left isn't taken for
    // the player's present hero.
    if (player && player->ActiveState == ActorActivity::Active && player->PlayerID == id) return player;
  }
  return {};
}

Ptr<PlayerObj> PvpWaitLogic::CreatePlayerPvP(int32_t heroId, Fp2 position, const std::string& bornAction,
                                             Ptr<ActorAttrBaseSet> attributes) {
  const auto row = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(heroId);
  if (!row) return {};
  const auto settings = MakeOwn<ActorSettings>();
  FillSettings(*settings, heroId, position, bornAction, "");
  settings->Attr.InitFromHeroIdAndAttrBaseSet(heroId, attributes);
  // The room passes no attributes, so its heroes get these: 1 Hp, 100 San and no flasks.
  if (!attributes) {
    settings->Attr.BaseAttr[EAttrType::Hp] = 1;
    settings->Attr.BaseAttr[EAttrType::San] = 100;
    settings->Attr.BaseAttr[EAttrType::HealthFlaskCount] = 0;
  }
  const Ptr<PlayerObj> hero = Cast<PlayerObj>(BattleBase::Cur->PlayerObjMgr->CreateHero(row->LogicRes(), settings));
  // Done for peers' heroes too; which one is really the local player is settled by PlayerSelf in
  // InitLogic.
  if (hero) hero->InitAsSelfPlayer();
  return hero;
}

Ptr<PlayerObj> PvpWaitLogic::CreateNetPlayer(Member member, bool isBorn, bool canInteract) {
  if (!member) return {};
  const int32_t wanted = static_cast<int32_t>(member->avatar().id());
  // With PveTest an unknown id is passed on as it is, and then no hero is made if it has no config
  // row.
  const int32_t heroId = !PveTest ? KnownHero(wanted) : wanted == 0 ? usualHero : wanted;
  // Everybody starts at the same place; peers' heroes are moved away from it by InitNetPlayer.
  const Ref<PlayerObj> avatar(CreatePlayerPvP(heroId, TeamFight::GetBornPosition(0), isBorn ? "born" : "stand", nullptr));
  if (!avatar) return {};
  if (canInteract) {
    const Ptr<InteractableObj> usable = BattleUtils::AddInteractObjOnActorBase(avatar, "_TeamInteract", "Tip_TeamInteract");
    avatar->interactDeadObj = usable;
    usable->PickExtendX = interactExtend.x;
    usable->PickExtendY = interactExtend.y;
    usable->ParamSet->Set("Owner", Any(avatar));
    usable->ParamSet->Set("PlayerID", Any(member->id()));
    // A focus state other than 0 turns the hero's forced state on, and 0 turns it off.
    usable->OnFocusStateChanged.Add(
        {avatar.Get(), [seen = avatar.Get()](int32_t state) { seen->WaitRoomForceState(state != 0); }});
  }
  if (!member->avatar().skins().empty()) ApplyAvartarColorAndSkin(avatar, SkinsOf(member));
  avatar->Attr->SetShieldToMax();
  avatar->Faction = 1;
  avatar->SetDirFp(1);
  InitSkills(*avatar);
  BeginFight(*avatar);
  if (PveTest) avatar->BuffMgr->AddBuff("1109", 99999, 1, 1, {});
  if (avatar->UIInfoBoard) avatar->UIInfoBoard->ClearTeamInfo();
  // FindPlayer can't find the hero before this, and InitNetPlayer uses the id as the key of its
  // visual.
  avatar->PlayerID = member->id();
  // An id that isn't a number gives 0 here; players are told apart by the text above.
  avatar->PlayerIDForFS64 = ParseNumber<uint64_t>(member->id()).value_or(0);
  return avatar;
}

void PvpWaitLogic::InitNetPlayer(Ptr<PlayerObj> avatar) {
  constexpr int32_t nowhere = 9999;
  // Far off the stage and inactive, because the player's real place comes with a later message.
  avatar->SetPositionFp({nowhere, nowhere});
  avatar->SetLogicActive(false, false);
  avatar->WaitActor = true;
  // A visual left under the same id is replaced.
  Own<VisualObject>& seen = visuals[avatar->PlayerID] = MakeOwn<VisualObject>();
  seen->Init(avatar->ActorModel);
  avatar->SmoothObject = seen;
  const Ptr<ActorModel> model = avatar->ActorModel;
  if (!model || !model->UIBridge) return;
  // The texts follow the smoothed visual, not the hero's logical place, and float 0.2 above its
  // collision height.
  model->UIBridge->SetManualUpdate(seen->m_transform, static_cast<float>(avatar->SceneCollideSize.y) + 0.2f);
  model->UIBridge->m_targetWindowName = SceneWait::Instance()->defaultWindow;  // there is none for a fight here
}

void PvpWaitLogic::ActivePlayer(Ptr<PlayerObj> avatar, Member member) {
  // Called for each position received, but just the first has anything to do.
  if (avatar->LogicActiveState()) return;
  avatar->SetLogicActive(true, false);
  if (const auto smoothing = VisualManager::Instance()) smoothing->SetVisualObjectActive(avatar->SmoothObject, true);
  if (const Ptr<PlayerUIInfoBoard> board = avatar->RecheckInfoBoard(true)) {
    // A player without a name is shown by id.
    board->ActiveTeamInfo(member->name().empty() ? member->id() : member->name());
    board->SetTeamInfoState(false);
    board->SetTeamModeInfo(member->gamemode(), member->heatmode(), member->heatlevel());
  }
  if (avatar->ActorModel && avatar->ActorModel->UIBridge) avatar->ActorModel->UIBridge->ManualUpdate();
}

// ---- What they wear

void PvpWaitLogic::ApplyAvartarColorAndSkin(Ptr<PlayerObj> avatar, const std::vector<uint32_t>& skins) {
  constexpr size_t slots = 5;
  const Ptr<ActorVisualSkelda> look = Cast<ActorVisualSkelda>(avatar->Renderer());
  // Heroes drawn in another way keep their usual look.
  if (!look) return;
  const Ptr<ActorJs_AvatarBase> script = Cast<ActorJs_AvatarBase>(avatar->ScriptMgr->BindingObjectCs());
  // Effects of earlier skins are stopped first, or they would go on beside the new ones.
  if (script) script->StopAllSkinEffects();
  AvatarSkinConfRow textures;
  for (const uint32_t skin : skins) {
    // 0 stands for no skin and isn't looked up; it yields an empty row, which is skipped like an
    // unknown one.
    const AvatarSkinConfRow row = skin == 0 ? AvatarSkinConfRow() : Xlsx::AvatarSkinConf().Get(skin);
    if (!row) continue;
    // Kept for the end, after the colours. If several skins have position 0, the last one's
    // textures are used.
    if (row.Position() == 0) textures = row;
    for (const SkinColorRow& color : row.Color()) look->SetSkinColor(color.Prop(), static_cast<int32_t>(color.Id()));
    if (script) script->PlaySkinEffects(static_cast<int32_t>(skin), false);
  }
  for (size_t i = 0; i < slots; ++i) {
    // All five are written, so none keeps an old value: two skins fill skin0 and skin1 and set
    // skin2 to skin4 to 0.
    avatar->ExtParams->Set("skin" + std::to_string(i), Any(i < skins.size() ? static_cast<double>(skins[i]) : 0.0));
  }
  PlayAvatarTapeEffect(script, skins);
  if (textures)
    look->ChangeSkeldaTexture(textures.MainTexPath(), textures.ExtraTexPath(), textures.Extra2TexPath(),
                              textures.Extra3TexPath());
}

// Finds the skin whose colour the tape effect takes and plays the effect once. The first skin
// decides where to look: hero 1002 with painting 2 makes "1002_2", which is listed with position
// 3, while a look that isn't listed uses 4.
void PvpWaitLogic::PlayAvatarTapeEffect(Ptr<Object> avatarScript, const std::vector<uint32_t>& skins) {
  constexpr int32_t usualSlot = 4;
  if (TapeLightSlotIdxMap.empty()) {
    for (const char* look : {"1000_2", "1000_3", "1002_2", "2001_2", "2002_2", "2002_3", "3001_0", "3002_0", "3003_0"})
      TapeLightSlotIdxMap[look] = 3;
  }
  const Ptr<ActorJs_AvatarBase> script = Cast<ActorJs_AvatarBase>(avatarScript);
  const AvatarSkinConfRow first =
      skins.empty() || skins[0] == 0 ? AvatarSkinConfRow() : Xlsx::AvatarSkinConf().Get(skins[0]);
  // Without a script there is nothing to play the effect, and without a known first skin there is
  // no key.
  if (!script || !first) return;
  const int32_t* known = TapeLightSlotIdxMap.Find(std::to_string(first.HeroId()) + "_" + std::to_string(first.Painting()));
  const auto slot = static_cast<uint32_t>(known == nullptr ? usualSlot : *known);
  for (const uint32_t skin : skins) {
    // Looked up silently, since the list may hold 0 or ids without a row.
    const AvatarSkinConfRow row = Xlsx::AvatarSkinConf().Get(skin, XlsxReader::ErrType::Silent);
    if (!row || row.Position() != slot || row.Color().Count() == 0) continue;
    // The first fitting skin ends the search, and of its colours the first one counts.
    return script->PlayTapeEffect(static_cast<int32_t>(row.Color()[0].Id()));
  }
}

}  // namespace zarn
