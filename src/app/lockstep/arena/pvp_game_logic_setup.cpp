// The arena before the fight: its rooms, who lives there, and the heroes of the members.
#include <chrono>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_context.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/stage_places.h"
#include "app/battle/overhead/battle_ui_player_status.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/battle/preload/battle_preload_batch.h"
#include "app/battle/spawn/spawn_regions.h"
#include "app/battle/world/world_mgr_random_room_gen.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/hud/skills/battle_skill_btn.h"
#include "app/level/minimap/pvp_world_minimap.h"
#include "app/lockstep/arena/pvp_game_logic.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/ui/gauges/hp_bar.h"
#include "app/ui/groups/input_visualizer.h"
#include "app/ui/window/ui_manager.h"
#include "common_struct.pb.h"
#include "config/xlsx/base_actor_conf.h"
#include "config/xlsx/base_actor_talent_quality_conf.h"
#include "config/xlsx/bless_quality_conf.h"
#include "config/xlsx/st_talent.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/pvp_base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/st_attr.h"
#include "engine/core/frame_time.h"
#include "framework/asset/asset_manager.h"
#include "framework/data/data_binding.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

namespace {

// The width and height below are these cells at two units each: 24 cells make 48 units, 12 make
// 24. Both pairs must change together, because the world is generated from the cells and the grids
// are sized from the units.
constexpr int32_t slotCellsX = 24, slotCellsY = 12;         // of the layout's rooms
constexpr int32_t slotWidth = 48, slotHeight = 24;          // the same in units
constexpr int32_t teacherActor = 200001, teacherSkill = 2000011;

// Pairs a button's ordinary action id with the one it gets in the arena, and with the command it
// then sends. ChangePvpSkillBtn searches by the ordinary id.
struct SummonerButton {
  int32_t usual, inArena;
  InputCmd command;
};
constexpr SummonerButton summonerButtons[] = {{6, 65, InputCmd::PvPSummonerSkill}, {7, 66, InputCmd::PvPSummonerWrath}};

// Collects the places of all markers of one type in a room. The room's RootPos is added to each
// marker's fixed position, so a marker at (5, 3) in a room at (48, 24) gives (53, 27). Markers
// without a TransformFixed are reported and left out, so the list can be shorter than the number
// of markers. The caller must have checked Model and Logic.
template <class Marker> List<Fp2> PlacesOf(const WorldRoomModelLogic& room) {
  List<Fp2> places;
  for (const auto& marker : room.Model->Logic->template GetComponentsInChildren<Marker>()) {
    if (const auto fixed = marker->template GetComponent<TransformFixed>()) {
      places.push_back(room.RootPos + Fp2(fixed->globalPos.x, fixed->globalPos.y));
    } else {
      WarnLockstep("No transformFixed {0}", room.name());
    }
  }
  return places;
}

}  // namespace

// Builds the arena in an order that later steps rely on: the rooms first, then their monsters and
// marked places, then the heroes, who are put on those places. Boards, camera and scripts come
// after the heroes because they need PlayerSelf and the full list of actors. The two preload
// batches are filled along the way and started near the end.
void PvpGameLogic::InitLogic(uint64_t selfUid, const List<Ref<PvpNetPlayerInfo>>& playerList) {
  FSP_TRACK(602, playerList.Count());
  BattleBase& battle = *BattleBase::Cur;
  if (const auto boxes = BoxesManager2D::Instance()) boxes->PreCreateBox(BoxesManager2D::OnlineCount);
  // The counter is reset before any actor is made, so clients that create the same actors in the
  // same order number them alike.
  battle.m_ActorUniqueIdGen = firstActorId;
  const auto first = MakeRef<BattlePreloadBatch>(), later = MakeRef<BattlePreloadBatch>();
  // The quick mode lets fewer tasks run at once, 8 instead of 16, and the flag below is already
  // set, so the fight does not wait for the first batch.
  first->SetMaxTaskCount(PvpDefine::QuickLoad ? 8 : 16);
  if (PvpDefine::QuickLoad) m_preloadFinished = true;

  BuildWorld();
  BuildBackground();
  const List<int32_t> monsters = battle.WorldMgr->InitPVPWorldRoom();
  WarnLockstep("创建怪物的总数量为{0}", monsters.Count());
  for (const int32_t monster : monsters) later->AppendMonster(monster);
  // Must run before the members are created, since GetBornPosition draws from the places gathered
  // here.
  for (const Ptr<WorldRoomModelLogic>& room : battle.WorldMgr->Stages()) FindPlaces(*room);
  for (int32_t i = 0; i < playerList.Count(); ++i)
    CreateMember(i, *playerList[static_cast<size_t>(i)], selfUid, *first, *later);

  battle.WorldMgr->DoUpdate({Fp::One, Fp::One, Fp::One});
  WorldMgrUtils::ResetWorldMoveBounds();
  battle.WorldMgr->ForceRefreshRoomStatus();
  const List<Ptr<PlayerObj>> heroes = Actors();
  for (size_t i = 0; i < heroes.size(); ++i) {
    WarnLockstep("玩家{0} 血量 = {1}", i + 1, static_cast<float>(heroes[i]->Attr->HP()));
    ShowMember(*heroes[i]);
  }
  const Ptr<PlayerObj> self = battle.PlayerSelf;
  // The time to hold is worked out anew from the local hero, so it can depend on what that hero
  // was granted above. Without a local hero the times stay as they are.
  for (const Ptr<InteractableObj>& one : interactableObjList) {
    if (one && self) one->HoldTime = self->GetOpenInteractTime(one->HoldTime);
  }
  DrawInFront(self);
  LetCameraFollow(self, true);
  if (battle.BattleJs) battle.BattleJs->JsBattleInit();
  Moxa::Core::DataBinding::TriggerEvent("ReCalculateDropAccumulated", {});
  TellScripts("FesActorPotentialChanged");
  // Every member has added to both batches by now; starting earlier would leave out the entries of
  // later members.
  StartPreload(first, later);
  ChangePvpSkillBtn();
  InitializePvpMiniMap();
}

// ---- The world

void PvpGameLogic::BuildWorld() {
  BattleBase& battle = *BattleBase::Cur;
  WorldMgr& world = *battle.WorldMgr;
  const auto made = WorldMgrRandomRoomGen::CreateWorldFromWorldGenResultAsset_AlignedRooms(
      battle.BattleContextBase->WorldName, slotCellsX, slotCellsY, &battle);
  // Nothing after this can work without rooms, so a missing world ends the setup with an exception
  // instead of an empty arena.
  if (!made) throw ArgumentError("There is no world " + battle.BattleContextBase->WorldName);
  world.InstantiateRoomModelsFromRoomStSave(made->RoomsStList, made->RoomsPosList);
  const Ref<StageCollideGridRuntimeWorld> grid = PhysicsUtility::CollideGridWorld;
  // The collision grid and the content grid must span all rooms. Rooms stand in slots of 48 by 24
  // units, so the largest rounded slot number plus one gives the count per axis. With the farthest
  // room at (96, 24), column is 2 and row is 1, which makes the world 144 by 48 units. Each grid
  // then multiplies this by its own GridsPerUnit.
  if (grid) {
    Fp column, row;
    for (const Ptr<WorldRoomModelLogic>& room : world.Stages()) {
      column = std::max(column, MathFp::round(room->RootPos.x / slotWidth));
      row = std::max(row, MathFp::round(room->RootPos.y / slotHeight));
    }
    const int32_t width = static_cast<int32_t>(column + Fp::One) * slotWidth,
                  height = static_cast<int32_t>(row + Fp::One) * slotHeight;
    grid->InitStartParams(StageCollideGridDef::GridsPerUnit * width, StageCollideGridDef::GridsPerUnit * height);
    StageContentGrid->InitStartParams(StageContentGridDef::GridsPerUnit * width, StageContentGridDef::GridsPerUnit * height);
  }
  // Runs after the grids have their size, because the rooms' contents are now read into them.
  // Rooms whose model or logic is absent contribute nothing.
  for (const Ptr<WorldRoomModelLogic>& room : world.Stages()) {
    if (!room->Model || !room->Model->Model || !room->Model->Logic) continue;
    room->PlaceInPhysics();  // the first look around hides it again
    StageContentGrid->ReadFromStageModel(*room->Model->Logic, room->RootPos, room->RoomIndex());
  }
}

// Lays 9 by 5 wall tiles behind the arena, spaced by their own size and starting at -10 on both
// axes. The last column thus stands at 33.6 * 8 - 10 = 258.8 and the top row at 33.6 * 4 - 10 =
// 124.4. A larger world needs more tiles.
void PvpGameLogic::BuildBackground() {
  constexpr const char* tile = "GamePlay/Map/Element/Prefab/Pvp01/SC01_Wall000_unlit";
  constexpr float tileSize = 33.6f, depth = 35;
  const Ptr<GameObject> scene = GameObject::Find("SceneRoot");
  const Ptr<GameObject> root = GameObject::Create("BGRoot", scene ? &scene->transform() : nullptr);
  for (int column = 0; column < 9; ++column) {
    for (int row = 0; row < 5; ++row) {
      const Ptr<GameObject> made = Moxa::Asset::AssetHelper::InstantiatePrefab(tile, BattleBase::Cur);
      // If the prefab cannot be made once, the remaining tiles are given up too; the background is
      // only for show.
      if (!made) return;
      made->transform().SetParent(&root->transform());
      made->transform().SetPosition(
          {tileSize * static_cast<float>(column) - 10, tileSize * static_cast<float>(row) - 10, depth});
      made->SetName(Format("{0}{1},{2}", made->name(), column, row));
    }
  }
}

void PvpGameLogic::FindPlaces(WorldRoomModelLogic& room) {
  if (!room.Model || !room.Model->Logic) return;
  // A room offers at most one birthplace, its first marker, to the common pool. Exits and
  // treasures are kept as whole lists under the room's index, and a room without such markers gets
  // an empty list.
  if (const Places born = PlacesOf<BornPosition>(room); !born.empty()) bornList.push_back(born[0]);
  exitMap[room.RoomIndex()] = PlacesOf<ExitPosition>(room);
  treasureMap[room.RoomIndex()] = PlacesOf<SpawnTreasurePvp>(room);
}

// ---- The heroes

void PvpGameLogic::CreateMember(int32_t index, const PvpNetPlayerInfo& member, uint64_t selfUid, BattlePreloadBatch& first,
                                BattlePreloadBatch& later) {
  // A hero id of 0 means that none was chosen, and the usual hero steps in. Skin, preload and
  // talents below all use this resolved id.
  const int32_t heroId = member.heroId == 0 ? usualHero : member.heroId;
  const std::string skin = PvpDefine::GetSkinName(heroId, member.skinId);
  later.AppendHero(heroId, std::nullopt, skin, true);
  const Ref<PlayerObj> hero(CreatePlayerPvP(heroId, {}, "stand", skin, {}));
  // A member whose hero cannot be made is passed over entirely: no actor is installed and no
  // birthplace is drawn.
  if (!hero) return;
  const bool isSelf = member.playerUid == selfUid;
  // Has to come before the blessings, because AddBless writes the fight record only for the hero
  // that is PlayerSelf.
  if (isSelf) BattleBase::Cur->PlayerSelf = hero;
  hero->Attr->SetShieldToMax();
  hero->Faction = member.GetPlayerTeam();
  GrantTalents(*hero, heroId, first);
  if (isSelf) {
    PvpDefine::pvpFightInfo->set_summonerskillid(member.summonerSkillId);
    DescribeOwnHero(heroId);
  }
  // Ids and qualities arrive as two parallel lists, and the loop ends with the shorter one: three
  // ids with two qualities give two blessings. A pair without a row is skipped before anything is
  // preloaded for it.
  for (size_t k = 0; k < member.blesses_id.size() && k < member.blesses_qu.size(); ++k) {
    const auto row = Xlsx::BlessQualityConf().Get(static_cast<uint32_t>(member.blesses_id[k]),
                                                  static_cast<uint32_t>(member.blesses_qu[k]));
    if (!row) continue;
    first.AppendTrigger(static_cast<int32_t>(row.TriggerId()));
    AddBless(hero, member.blesses_id[k], member.blesses_qu[k], true, 0);
  }
  const Ptr<ActorPVP> actor = InstallPVPActor(index, member.GetPlayerName(), member.playerUid, hero);
  hero->PVPActor = true;
  // The total is calculated after talents and blessings have been granted, so that their effects
  // are already on the hero.
  hero->CalcPotentialTotalAttr();
  if (isSelf) {
    m_selfPvpActor = actor;
    // The run animation's name and length are remembered for the local hero alone; without a run
    // action they become empty and 0.
    const Ptr<GameActionLogic> run = hero->ActionMgr->ActionGroup()->FindAction(hero->ActionMgr->DefaultRunAction);
    m_selfRunAnimName = run ? run->Animate : "";
    m_selfRunAnimTime = run ? static_cast<float>(run->AnimateDuration) : 0;
  }
  // Heroes with an even index face one way and those with an odd index the other.
  Place(*hero, GetBornPosition(member.GetPlayerTeam()), index % 2 == 0 ? 1 : -1);
  hero->ActionMgr->ChangeAction("born");
  InitSkills(*hero, teacherActor, teacherSkill);
  first.AppendTeacherSkill(teacherSkill);
  BeginFight(*hero);
}

void PvpGameLogic::GrantTalents(PlayerObj& hero, int32_t heroId, BattlePreloadBatch& batch) {
  const auto row = Xlsx::BaseActorConf().Get(static_cast<uint32_t>(heroId));
  if (!row) return;
  const auto talents = row.Talents();
  // The position in the list becomes the node's sort order. A talent without a row is skipped but
  // still uses up its number, so the others keep their places.
  for (int32_t k = 0; k < talents.Count(); ++k) {
    const auto talent = Xlsx::BaseActorTalentQualityConf().Get(talents[k].Id(), talents[k].Quality());
    if (!talent) continue;
    batch.AppendTrigger(static_cast<int32_t>(talent.TalentEffectId()));
    AddTalents(&hero, static_cast<int32_t>(talents[k].Id()), static_cast<int32_t>(talents[k].Quality()), k, false);
  }
}

// Attributes come either from the caller's set, copied as it is, or from the arena's own table for
// this hero. Only the second way sets a capacity; with a given set it stays 0. An unknown hero id,
// or a logic that cannot be made, gives an empty result, which the caller must test.
Ptr<PlayerObj> PvpGameLogic::CreatePlayerPvP(int32_t heroID, Fp2 bornPos, const std::string& bornAction,
                                             const std::string& skinName, Ptr<ActorAttrBaseSet> attrBaseSet) {
  FSP_TRACK(603, heroID, bornPos);
  const Ref<HeroConfigFixedPointWrap> row = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(heroID);
  if (!row) return {};
  const auto settings = MakeOwn<ActorSettings>();
  FillSettings(*settings, heroID, bornPos, bornAction, skinName);
  ActorAttrBaseSet& attr = settings->Attr.BaseAttr;
  int32_t capacity = 0;
  if (attrBaseSet) {
    attr.CopyFrom(*attrBaseSet);
  } else {
    if (const auto own = XlsxFixedPoint::Xlsx::PvpBaseActorAttrConfFixedPoint().Get(static_cast<uint32_t>(heroID))) {
      attr.Add(own->Attr());
      capacity = static_cast<int32_t>(own->Capacity());
    }
    // These two are assigned after the table's values have been added, so they replace whatever
    // the table had for them.
    attr[EAttrType::Hp] = 1;
    attr[EAttrType::San] = 100;
    ChangeMonsterAttr(heroID, attr);
  }
  attr.InitFromHeroConfig(heroID);
  // The logic made for the arena, with the "pvp_" prefix, is tried first. Heroes without one fall
  // back to their ordinary logic with the same settings, and a warning tells that this happened.
  Ptr<PlayerObj> hero = MakeHero("pvp_" + row->LogicRes(), settings);
  if (!hero) {
    hero = MakeHero(row->LogicRes(), settings);
    WarnLockstep("{0} 没有用pvp专用的logic", row->Describe());
  }
  if (hero) hero->PvpCapacity = capacity;
  return hero;
}

// Each faction has a place of its own, as long as there are some.
Fp2 PvpGameLogic::GetBornPosition(int32_t team) {
  constexpr int32_t firstTeam = 3;
  FSP_TRACK(604, team);
  // The first member of a faction draws a place at random, and it leaves the pool so that no other
  // faction can draw it. Later members find the entry in bornMap and are born at the same place.
  if (!bornMap.contains(team) && !bornList.empty()) {
    const int32_t drawn = BattleUtils::RandomRangeInt(0, bornList.Count());
    bornMap.insert({team, bornList[static_cast<size_t>(drawn)]});
    bornList.RemoveAt(drawn);
  }
  if (!bornMap.contains(team)) {
    WarnLockstep("run here?");
    // With the pool used up, a faction without a place shares one: that of firstTeam if it has
    // one, otherwise that of the first faction in the map. If there were no places at all, the
    // lookup below fails and the origin is returned.
    team = bornMap.contains(firstTeam) || bornMap.empty() ? firstTeam : bornMap.begin()->first;
  }
  const auto place = bornMap.find(team);
  return place == bornMap.end() ? Fp2() : place->second;
}

// ---- What is seen of them

void PvpGameLogic::ShowBoards() {
  FightMode::ShowBoards();
  for (const Ptr<PlayerObj>& hero : Actors()) ShowMember(*hero);
}

// Of enemies nobody sees the hit points.
void PvpGameLogic::ShowMember(PlayerObj& hero) const {
  ShowHealthAbove(hero);
  const Ptr<PlayerObj> self = BattleBase::Cur->PlayerSelf;
  // The local hero shares its own faction and so counts as a mate too, which is why isSelf is
  // tested first when the bar's mode is chosen: 0 for oneself, 2 for mates, 1 for enemies. Without
  // a local hero, everybody is treated as an enemy.
  const bool isSelf = self == &hero, isMate = self && self->Faction == hero.Faction;
  hero.InfoBoardSettings.HPMode = isMate ? PlayerShowHPMode::always : PlayerShowHPMode::none;
  if (const Ptr<PlayerUIInfoBoard> board = hero.UIInfoBoard) {
    if (board->TextName) board->TextName->gameObject().SetActive(false);
    if (board->MainStatus) {
      if (board->MainStatus->HpBar) board->MainStatus->HpBar->HpAnimation = nullptr;
      board->MainStatus->SetPvpHpBarMode(isSelf ? 0 : isMate ? 2 : 1);
    }
  }
  // UpdateActorVisibility passes over actors with this lock, except during a reconnect, so the
  // heroes are not hidden for being outside the view.
  hero.SetRenderActiveLock(true);
}

// The heroes and what they need first; the fight waits for that.
void PvpGameLogic::StartPreload(Ref<BattlePreloadBatch> first, Ref<BattlePreloadBatch> later) {
  const double start = FrameTime::RealTime();
  // The second batch starts only when the first is done, so it does not compete with what the
  // fight waits for. The callback may come after the arena has gone; it then stops, and the second
  // batch never starts.
  first->DoPreloadAsync("", BattlePreloadStageType::Normal, [self = Ptr<PvpGameLogic>(this), first, later, start] {
    if (!self) return;
    self->m_preloadFinished = true;
    WarnLockstep("preloadBatch Finished!! CostTime = {0}", FrameTime::RealTime() - start);
    later->DoPreloadAsync("", BattlePreloadStageType::Normal, [later, start] {
      WarnLockstep("preloadBatchAsync Finished!! CostTime = {0}", FrameTime::RealTime() - start);
    });
  });
}

void PvpGameLogic::ChangePvpSkillBtn() {
  const auto windows = Moxa::UI::UIManager::Instance();
  const auto window = windows ? windows->FindWindow("BattleUI") : nullptr;
  if (!window) return;
  // Hidden buttons are included, so one shown later has the right action already; only visible
  // ones are drawn again at once. Id 6 becomes 65 and 7 becomes 66, and a button already changed
  // matches no entry, so a second run leaves it alone.
  for (const auto& shown : window->GetComponentsInChildren<ButtonVisualizer>(true)) {
    const auto button = std::ranges::find(summonerButtons, shown->ActionId(), &SummonerButton::usual);
    if (button == std::end(summonerButtons)) continue;
    shown->SetActionId(button->inArena);
    if (shown->gameObject().activeInHierarchy()) shown->Render();
    if (const auto skill = shown->GetComponentInParent<BattleSkillBtn>()) skill->InputCmd = button->command;
  }
}

void PvpGameLogic::InitializePvpMiniMap() {
  const auto windows = Moxa::UI::UIManager::Instance();
  // The minimap is searched for among hidden objects too, and stays null if there is no UI.
  m_minimap = windows ? windows->gameObject().GetComponentInChildren<PvpWorldMinimap>(true) : nullptr;
}

}  // namespace zarn
