/*
 * Gathers static helpers that battle code and scripts call without an object of their own: chance,
 * conversions for scripts, monsters, damage, the ground, bounds and things done to actors. Much of
 * it works on the battle that is current at the time of the call, so those functions depend on
 * state that their parameters do not show. Positions and amounts that the battle reckons with are
 * fixed-point; float versions serve scripts and the display. The bounds functions find their
 * regions by name in the current stage and do nothing where one is absent.
 */
#pragma once

#include <span>
#include <string>
#include <utility>

#include "app/battle/values.h"
#include "app/input/virtual_control_configs.h"
#include "engine/core/list.h"
#include "fixed/fp_math.h"
#include "host/commands/input_cmd.h"
#include "math/physics/raycast_hit2d_warp.h"
#include "math/support/param_set.h"

namespace zarn {

class ExitPosition;
struct SpawnMonsterAttemptItem;

// What battle code and scripts share. The sources tell the topics apart: battle_utils_*.cpp.
class BattleUtils {
 public:
  // ---- Chance. Draws and their order are part of a battle's state.
  static inline bool USE_RANDOM = true;  // off: every draw gives its lower bound
  // Runs once, as the initialiser of s_random when the program's static data is set up.
  HIDDEN static Detmath::FixedPoint::Random SeedByClock();
  // StateOf writes this state first, so one draw more or less makes two plays differ even when all
  // their actors agree.
  HIDDEN static inline Detmath::FixedPoint::Random s_random = SeedByClock();  // of offline battles

  static void InitBattleRandom(int32_t seed);  // 0 only ever draws 0
  static Fp Random01();
  static Fp RandomRange(Fp min, Fp max);
  static int32_t RandomRangeInt(int32_t min, int32_t max);
  // Online these change no state: all calls of one battle give the same part of the range.
  static Fp RandomRangeForMonsterSpawn(Fp min, Fp max);
  static int32_t RandomRangeIntForMonsterSpawn(int32_t min, int32_t max);

  // ---- For scripts
  static bool IsOnlineMode();
  static bool IsPVPMode();
  static bool IsPVPReconnect();
  static Bytes GetPvpFightInfo();
  // A float keeps 24 significant bits, so a value with more of them is rounded. What goes out here
  // and returns through GetFpForTS may not be the same number.
  static float GetFloatForTS(Fp value) { return static_cast<float>(value); }
  static Vector2 GetVector2ForTS(Fp x, Fp y) { return {static_cast<float>(x), static_cast<float>(y)}; }
  static Fp GetFpForTS(float value) { return Fp(value); }
  static Fp2 GetFp2ForTS(float x, float y) { return {Fp(x), Fp(y)}; }
  // Takes the number as text, so the caller does not have to pass it through a float first.
  static Fp ParseFpForTS(const std::string& text) { return Fp::Convert(text); }

  // ---- Memory, diagnostics
  static void ForceReloadXlsxTable(const Any&) {}  // tables are never read twice
  static void ClearEngineMemory();
  static void ClearCacheEffect();
  static void TeamBattleFullResetBattle();
  static void PrintFrameSyncLogs(int32_t secs);
  static void DumpBattleToFile(const std::string&, bool) {}
  static void AddBattleTestHistory(const std::string&, float, float) {}

  // ---- Monsters
  static Ptr<PlayerObj> SpawnMonster(int32_t monsterId, Fp2 pos, Fp dir, int32_t levelOverride, Ptr<PlayerObj> summoner,
                                     Ptr<ActorAttrBaseSet> attrOverride, Ref<ParamSet> paramSet,
                                     const std::string& bornAction, const std::string& aiOverride, bool notify);
  static Ptr<PlayerObj> SpawnMonsterBySpawnRegionOutputItem(const SpawnMonsterAttemptItem& attempt, int32_t group,
                                                            Ref<ParamSet> paramSet);
  static int32_t KillSummonedPlayersByCaster(Ptr<PlayerObj> caster);
  static Ptr<PlayerObj> GetAMonsterOutsideSceneBounds();
  static void ApplyTeacherSkillsToPlayer(Ptr<PlayerObj> player, int32_t skill1, int32_t skill1ActorId, int32_t skill1Level,
                                         int32_t skill2, int32_t skill2ActorId, int32_t skill2Level);
  static void InitPlayerAutoSummonAttrFromSettings(Ptr<PlayerObj> player, bool refreshAttr);
  static int32_t SkillGroupIdMerge(Ref<SkillDamageFixedPointWrap> damage, Ref<SkillActivateFixedPointWrap> activate);

  // ---- Damage
  // A whole hit, but without boxes.
  static void ForceHit(Ptr<ActorBase> attacker, Ptr<ActorBase> target, const std::string& victimDataIdx,
                       uint32_t skDamBaseId, const std::string& skDamAction, Fp damScale, const std::string& fromSkillName);
  // Only the loss of hit points.
  static void ActorDirectDamage(Ptr<ActorBase> attacker, Ptr<ActorBase> target, Fp damage, EAttrElementType elem);
  static Fp GetElementDamageRatio(Ptr<ActorBase> attacker, Ptr<ActorBase> target, EAttrElementType elem);
  static RaycastHit2DWarp RaycastBehitBox(Fp2 from, Fp2 dir, Fp maxDist, Ptr<ActorBase> scanner, float breakInvincipalLevel);
  static bool ShouldShowDamageNumber(Ptr<ActorBase> attacker, Ptr<ActorBase> target);
  static bool IsNotSelfMainPlayer(Ptr<ActorBase> player);
  static void ShowDamageNumber(float dam, float x, float y);
  static void ShowMpGain(int32_t gain, float x, float y, bool forceShow);
  static void ShowSpGain(int32_t, float, float) {}
  // The amount does two things: it picks the effect that is shown, and it travels with the bullet
  // as the strength of what the player gets.
  static void CreateMPBall(Ptr<PlayerObj> player, Fp2 pos, Fp mp, Fp rotate = {});
  // Differs from CreateMPBall only in its effects and its buff; the amount is called mp here too.
  static void CreateSPBall(Ptr<PlayerObj> player, Fp2 pos, Fp mp, Fp rotate = {});
  static Ptr<VFXEffectHub> PlayTextEffect(const std::string& res, Fp2 pos, const std::string& text);
  static void SelfBehit(Ptr<PlayerObj> player, Ptr<ActorHitResult> hitResult);
  static float CalcVibrationFallOff(float x, float y);
  // The device of a player, less the further away it is
  HIDDEN static void Vibrate(int32_t playerId, Ptr<const JoystickVibrationConfig> config, Vector2 place);
  PROPERTY static float CameraZ();
  static void SelfPlayerAttackShieldBreak(Ptr<PlayerObj>) {}
  static void SelfPlayerAttackWallOrGroundBounce(Ptr<PlayerObj>, Ptr<ActorBase>, Fp2) {}

  // ---- The ground. A layer mask of 0 means all that actors stand on.
  struct GroundRangeQuery {
    Fp GroundY;
    ValueRange GroundX;
  };
  struct CheckGroundHeightContinuityResult {
    enum class ResType : int32_t { Blocked = 0, Movable = 1, InvalidReq = 2 };
    // A new result says Blocked until a check sets something else.
    ResType Res = ResType::Blocked;
    Fp LastMovableX;
  };
  // Tied to the density below: a spacing of 0.2 is 5 steps to a unit, with grid lines at 0, 0.2,
  // 0.4 and so on. Change both together, or the starts no longer lie on the steps.
  static constexpr Fp PlatformMoveCheckGridSpace = Fp::Point2;
  static constexpr Fp PlatformMoveCheckSnapToGridDensity = 5;  // starts of checks lie on a grid of so many to a unit

  static RaycastHit2DWarp RayCastGround(Fp2 from, Fp2 dir, Fp dist, int32_t layerMask, bool defaultPhysics);
  static RaycastHit2DWarp BoxCastGround(Fp2 from, Fp2 size, Fp angle, Fp2 dir, Fp dist, int32_t layerMask);
  static Fp GroundHeight(Fp2 pos, Fp maxDist = 100, bool defaultPhysics = false);  // maxDist when there is none
  // Takes the place by reference, to change it where it stands, and tells by its result whether it
  // did.
  static bool SnapToGround(Fp2& pos, Fp maxDist = 100, int32_t layerMask = 0, bool defaultPhysics = false);
  static bool SnapToGround(Vector2& pos, float maxDist);
  // Takes a copy and returns the place, so it can be used inside an expression, as
  // TeleportToTarget does.
  static Fp2 SnapToGroundSimple(Fp2 pos, Fp addHeight = {}, bool defaultPhysics = false);
  static GroundRangeQuery QueryMovableRangeX(Fp2 startPos, Fp checkIntervalX, Fp maxDistance);
  // How far an actor can walk before the ground rises or falls by more than that from one step to the next.
  static CheckGroundHeightContinuityResult CheckGroundHeightContinuity(Fp2 startPos, Fp destX, Fp colliderW, Fp minStepY,
                                                                       Fp maxStepY);

  // ---- Where players and the camera may go
  static void SetBornSceneBounds();
  // The same as SetExitSceneBoundsImpl with a width of 0.
  static void SetExitSceneBounds(bool includeCameraRegion);
  // The width is added to that of the exit region, it does not replace it. 0 stands for the
  // default extra space, so bounds exactly as wide as the region cannot be asked for with it.
  static void SetExitSceneBoundsImpl(Fp width, bool includeCameraRegion);
  // Ends the bounds at the exit position itself instead of adding space to the region. Without a
  // region or an exit position nothing changes.
  static void SetExitSceneBoundsByExitPostion(bool includeCameraRegion);
  // Null when no object has the exit's name, or when that object has no ExitPosition.
  static Ptr<ExitPosition> GetExitPosition();
  // Gives 0, 0 when there is no such object, which a caller cannot tell from a real place at the
  // origin.
  static Vector2 GetBornPositionFloat();
  // An empty rectangle without a battle or a camera director.
  static Rect GetCameraBounds();
  // The flag tells whether the line was cut. The point is where it was cut, or else the end as it
  // was given; the margin draws the edges of the view inwards.
  static std::pair<bool, Vector2> InScreenRayIntersectCameraRegion(Vector2 start, Vector2 end, float margin);

  // ---- Actors
  static void BulletSnapToSurface(Ptr<BulletObj> bullet, Fp extraDistance, Fp angle, int32_t layerMask, bool snapDown,
                                  bool snapSide);
  // False when the stage has no element of that name; the player then stays in place.
  static bool TeleportToTarget(Ptr<PlayerObj> player, const std::string& target);
  // TeleportToTarget with more around it: the player first goes to the action "stand" and gets a
  // buff on arrival.
  static bool TeleportToTargetMorve(Ptr<PlayerObj> player, const std::string& target);
  static Ptr<AddMotionData> GetPresetMotion(const std::string& id);
  static void EmitAurora(Ptr<TargetScanParam> targScan, const BuffStartParam& buffParam);
  // An actor has one such object at a time from here: what RemoveInteractObjOnActorBase finds goes
  // first. An empty nameTag leaves the component's own.
  static Ptr<InteractableObj> AddInteractObjOnActorBase(Ptr<ActorBase> actor, const std::string& interactObjName,
                                                        const std::string& nameTag);
  static void RemoveInteractObjOnActorBase(Ptr<ActorBase> actor);
  static Ref<Sprite> GetSpriteFromActorVirtualButtonConfig(int32_t actor, int32_t style, InputCmd inputCmd,
                                                           ActorVirtualButtonConfig::EInputDirection dir);
  static void FixDualModeSecondPlayerLightFollow(Ptr<GameObject> goLight, Ptr<PlayerObj> plSecond);
  static void SetSpriteOnEffectMaterial(Ptr<Transform> fxRoot, const std::string& childName, const std::string& spritePath,
                                        const std::string& spriteName);

 private:
  static CheckGroundHeightContinuityResult CheckLongMove(Fp2 startPos, Fp destX, Fp half, Fp minStepY, Fp maxStepY);
  static CheckGroundHeightContinuityResult CheckShortMove(Fp2 startPos, Fp destX, Fp half, Fp minStepY, Fp maxStepY);
};

}  // namespace zarn
