/*
 * Registers the functions that level scripts and map regions call by name, and holds the bodies of
 * the longer ones. AddLevelFuncs wraps each body in a handler that packs the calling line, the
 * parameter text and the passed objects into a LevelCall. The body reads its parameters from
 * there, either as a comma-separated list or as a compiled object, and acts on the players, buffs,
 * triggers or map elements of the current battle. Its result, if it has one, goes back to the
 * caller as an Any.
 */
#include "app/scripts/level_funcs/level_funcs.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/map_element.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "math/physics/b2_collider2d.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using CorvexPhysics::Hybrid::B2Collider2D;
using Vars = BLLInstruction_GetVarUtil;

// What a line or a region brings along. Some functions take a list, "'door', 2, true", others an object.
struct LevelCall {
  const Ptr<BLLInstruction> line;  // none when a region calls
  // Only a reference: a LevelCall must not outlive the string it was made from, so bodies use it
  // during the call and don't keep it.
  const std::string& text;
  const Ptr<ParamSet> objects;
  // Filled from objects, as items is from text, so these members must stay declared after the ones
  // they read. Without objects, or without a fitting entry, there is no player.
  const Ptr<PlayerObj> player = objects ? ObjectIn<PlayerObj>(objects->Get("player")) : nullptr;
  const Ptr<GameObject> binder = objects ? ObjectIn<GameObject>(objects->Get("binder")) : nullptr;
  const std::vector<std::string> items = SplitItems(text);

  // Cuts at every comma, even one between quotes, then strips blanks, quotes and line ends from
  // both ends of each piece: "'door', 2, true" gives door, 2 and true.
  static std::vector<std::string> SplitItems(const std::string& text) {
    std::vector<std::string> items;
    for (const std::string_view item : Split(text, ",")) items.emplace_back(Trim(item, " '\"\n\r"));
    return items;
  }
  const std::string& Item(size_t i) const {
    // For parameters that must be there. Asking for index 2 of a list of two reports that 3
    // parameters are needed. An item that is present but empty passes.
    if (i >= items.size()) throw ArgumentError("The function needs " + std::to_string(i + 1) + " parameters: " + text);
    return items[i];
  }
  // The fallback counts only when the list is too short; an empty item still goes to the
  // conversion.
  Fp Number(size_t i, Fp missing = {}) const { return i < items.size() ? Fp::Convert(items[i]) : missing; }
  // Three answers: none when the item is absent, true for "true" in any case of letters, false for
  // any other text.
  std::optional<bool> Flag(size_t i) const {
    return i < items.size() ? std::optional(ToLower(items[i]) == "true") : std::nullopt;
  }
  ScriptArgs Object() const { return ScriptArgs(ActorJs_base::CompileParams(text)); }
  List<Ptr<ActorBase>> Players(const Ptr<BLLInstruction>& asked) const {
    // Item 0 says who is meant. Empty entries are dropped, so callers can use each player without
    // asking.
    List<Ptr<ActorBase>> players = Vars::GetPlayersByParam(Item(0), asked);
    std::erase_if(players, [](const auto& player) { return !player; });
    return players;
  }
};

void MoveThroughHole(LevelCall& c, const char* buff) {
  // Both places are read before the loop, so a missing one throws before anybody has moved.
  const std::string from = c.Item(1), to = c.Item(2);
  const Fp speed = c.Number(3, 1);
  for (const auto& player : c.Players(c.line)) {
    if (!player) continue;
    BattleUtilsJs::PlayerWormHoleMove(player, Vars::GetPosByPosParam(from, c.line), Vars::GetPosByPosParam(to, c.line),
                                      speed, {}, c.Flag(4), buff);
  }
}

void BindToRegion(LevelCall& c) {
  if (!c.player || !c.binder) return;
  const Ref<ParamSet> params = MakeRef<ParamSet>();
  params->SetObj("BindTarget", Ptr<Transform>(&c.binder->transform()));
  // The buff carries the region's transform along as "BindTarget", which is why the parameters are
  // made first. The tag "eye" picks the puzzle variant.
  AddStatus(c.player, {HasTag(c.player, "eye") ? "2113_puzzle" : "2113", c.Object().GetFp("Duration"), 1, {}, 1, params});
}

void TeleportWhileChased(LevelCall& c) {
  const Ptr<PlayerObj> player = BattleBase::Cur->PlayerSelf;
  if (!player) return;
  // Comes before the search for the target, so the player is pushed back even when no such place
  // exists.
  player->ActionMgr->ChangeAction("push_back");
  const Ptr<MapElement> target = Vars::GetMapElementByNameParam(c.Object().GetS("targetPosName"), nullptr);
  if (!target) return;
  const Vector3 place = target->transform().position();
  // Nothing moves the player here. The destination is stored in the buff as "pos", and the buff is
  // given a duration of 0.5 + 0.2 = 0.7.
  const Ptr<Buff> buff = AddBuff(player, {"MorveDelayTeleport", Fp::Point5 + Fp::Point2, 1, player});
  if (buff) buff->ParamSet->Set("pos", OnGround(PvpDefine::GetFp2Safe({place.x, place.y})));
}

// To another region, to the same place within it.
void TeleportFromRegion(LevelCall& c) {
  const std::string to = c.Object().GetS("to");
  if (!c.player || !c.binder) return;
  Fp2 region;
  // Online the region's place comes from its map element in fixed point; offline it is converted
  // from the transform. Without the element the player stays put.
  if (PvpDefine::IsOnlineMode()) {
    const Ptr<MapElement> element = c.binder->GetComponent<MapElement>();
    if (!element) return Log(LogLevel::Warning, "GamePlay", "A region of an online battle has no place in the map");
    region = element->GetGlobalPosFp();
  } else {
    const Vector3 place = c.binder->transform().position();
    region = PvpDefine::GetFp2Safe({place.x, place.y});
  }
  // Keeps the offset from the region: with the region at (10, 0), the player at (12, 1) and the
  // destination at (50, 5), the player lands at (52, 6).
  c.player->SetPositionFp(Vars::GetPosByPosParam(to, nullptr) + (c.player->PositionFp() - region));
}

// For one frame, so far as its time reaches.
void MoveElement(LevelCall& c) {
  if (!BattleBase::Cur) return;
  const Ptr<MapElement> element = Vars::GetMapElementByNameParam(c.Item(0), c.line);
  const Fp2 velocity{c.Number(1), c.Number(2)};
  // One call makes one step, so lasting motion needs a call per frame. A velocity of (2, 0) and a
  // frame time of 0.5 shift the element by (1, 0).
  const Fp2 place = element->GetGlobalPosFp() + velocity * Fp2(BattleBase::Cur->BattleTimeDeltaInFrame);
  const Vector2 seen = PvpDefine::GetVec2Safe(place);
  element->transform().SetPosition({seen.x, seen.y, 0});
  const Ptr<TransformFixed> fixed = PvpDefine::IsOnlineMode() ? element->GetComponent<TransformFixed>() : nullptr;
  if (!fixed) return;
  // Online the fixed-point place and the collider must follow the visible transform, or they would
  // stay behind at the old spot. Height and rotation keep their values.
  fixed->globalPos = {place.x, place.y, fixed->globalPos.z};
  if (const Ptr<B2Collider2D> collider = element->GetComponent<B2Collider2D>()) {
    collider->SetB2Transform(place + collider->offset(), fixed->globalRot.z);
  }
}

void RestTriggers(LevelCall& c) {
  const int32_t id = ParseInt(c.Item(0)).value_or(0);
  const Fp cd = c.Number(1);
  const List<Ptr<PlayerObj>> players = BattleBase::Cur->GetAllMainPlayers();
  for (const auto& player : players) {
    // The last digit of the id is dropped: 12345 looks for trigger 1234. Players without that
    // trigger are passed over.
    if (const TriggerRef trigger = Trigger(player, id / 10)) trigger->SetCD(0, cd);
  }
}

void HoldEverybody(LevelCall& c, bool isHeld) {
  // The end of a hold asks for no item, as the first test already settles it. A hold with an empty
  // item lasts 99.
  const Fp duration = !isHeld || c.Item(0).empty() ? Fp(99) : c.Number(0);
  const List<Ref<ActorBase>> actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  for (const auto& actor : actors) {
    // One list serves both directions, so whatever a hold adds, its end removes.
    for (const char* buff : {"2103", "2207"}) {
      if (isHeld) AddBuff(actor, {buff, duration});
      else RemoveBuff(actor, buff);
    }
  }
}

}  // namespace

void AddLevelFuncs() {
  const auto add = [](const char* name, auto body) {
    BattleJsExternCall::AllFuncs()[name] = [body](Ptr<BLLInstruction> line, const std::string& text, Ptr<ParamSet> objects) {
      LevelCall call{line, text, objects};
      // Any cannot be built from a void result, so the choice falls at compile time: bodies
      // without a result answer an empty Any.
      if constexpr (std::is_void_v<decltype(body(call))>) {
        body(call);
        return Any();
      } else {
        return Any(body(call));
      }
    };
  };
  add("PlayerWrapMoveTransparent", [](LevelCall& c) { MoveThroughHole(c, "chongdong_2"); });
  add("PlayerWrapMoveTransparentVAD", [](LevelCall& c) { MoveThroughHole(c, "chongdong_vad"); });
  add("SetPlayerPosXToMapElement", [](LevelCall& c) {
    // Worked out once, so all players end up at the same x, while each keeps its own height plus
    // the fourth item.
    const Fp x = Vars::GetPosByPosParam(c.Item(1), nullptr).x + c.Number(2), up = c.Number(3);
    for (const auto& player : c.Players(nullptr)) player->SetPositionFp({x, player->PositionFp().y + up});
  });
  add("ActorBindToSpawnRegionBuff", BindToRegion);
  add("ActorAddTriggerMorve", [](LevelCall& c) {
    const Ptr<PlayerObj> player = BattleBase::Cur->PlayerSelf;
    if (!player) return;
    AddTrigger(player, c.Object().GetI("idx"), 1);
    player->SkillMgr->MarkSkillChainNeedRebuild();
  });
  add("MorveChasingTeleport", TeleportWhileChased);
  add("TriggerRegionTeleport", TeleportFromRegion);
  add("PlayerActionScriptCall", [](LevelCall& c) {
    for (const auto& player : c.Players(nullptr)) player->ScriptMgr->CallWithParams(c.Item(1), "");
  });
  add("SetActorExtParams", [](LevelCall& c) {
    // Lives only during this call; its contents are merged into the player's own parameters.
    ParamSet params(c.Object().GetS("ExtParams"));
    if (c.player) ParamsOf(c.player).MergeFrom(&params);
  });
  add("MapElementDeltaMove", MoveElement);
  // Answers true even when no player had the trigger.
  add("SetTriggerCD", [](LevelCall& c) {
    RestTriggers(c);
    return true;
  });
  add("TeamPveHoldLogicStart", [](LevelCall& c) { HoldEverybody(c, true); });
  add("TeamPveHoldLogicEnd", [](LevelCall& c) { HoldEverybody(c, false); });
  add("SetChildActive", [](LevelCall& c) {
    Transform& binder = c.binder->transform();
    // Reaches direct children only, and leaves the binder's own state alone.
    for (int i = 0; i < binder.childCount(); ++i) binder.GetChild(i)->gameObject().SetActive(true);
  });
  add("laserForceHit", [](LevelCall&) {
    const Ptr<PlayerObj> target = BattleBase::Cur->GetAllMainPlayers()[0];
    const Ptr<ActorBase> trap = BattleBase::Cur->PlayerObjMgr->FindPlayersByTag("trap_1")[0];
    BattleUtils::ForceHit(trap, target, "laser", 900903, "attack1", 0, "");
  });
  // Scripts ask for the build, which is the same for all devices.
  add("IsPc", [](LevelCall&) { return 0; });
  add("IsMobile", [](LevelCall&) { return 1; });
}

}  // namespace zarn
