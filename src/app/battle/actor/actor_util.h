#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/transform.h"

namespace zarn {

struct ActorUtil {
  // Places
  static Ptr<ActorBase> GetChangePosRefActor(Ptr<ActorBase> actor, ChangePosRefCenter refCenter);
  static Fp2 ActorCalculateChangePosByConfig(Ptr<ActorBase> actor, Ptr<ChangePosData> data);
  static Fp2 CalculateSafeChangePos(Fp2 start, Fp2 end, ChangePosScanMode mode, Fp margin, Fp stepUp, int32_t layerMask);
  static Fp GetWallDistance(Ptr<ActorBase> actor, Fp maxDistance, Fp stepUp, int32_t layerMask, bool fromActorCollider,
                            bool front, bool back);
  static bool CheckActorDeltaMoveCollision(Ptr<ActorBase> actor, Fp2 delta, int32_t layerMask);

  // Directions; angles in degrees
  HIDDEN static Fp BodyHeight(const ActorBase& actor);  // as it looks; effects are made to fit
  static float DeltaPos2Angle(float x, float y);
  HIDDEN static Fp DeltaPos2Angle(Fp x, Fp y);
  static Fp2 Angle2DeltaPos(Fp degrees);
  // False when there is nobody to look at.
  static bool ChangeFaceModeToDir(Ptr<ActorBase> actor, AIChangeFaceMode mode, bool invert, Fp& dir);
  static Fp GetActorAddSpeedByDirType(Ptr<ActorBase> actor, SpeedChangeAddSpeedDirType dirType);

  // Values
  static bool GetPlayerValue(Ptr<PlayerObj> player, PlayerValueType type, Fp& value);
  // How far it is outside the camera's view; negative inside, and always online, where cameras differ.
  static Fp ActorOutsideViewportDistance(Ptr<ActorBase> actor);
  static Fp BaseAttackByActorBaseId(int32_t actorBaseId);

  // Views
  static bool GetBonePos(Ptr<ActorBase> actor, const std::string& boneName, float offsetX, float offsetY, Vector2& position,
                         float& rotation);
  static bool SetBonePos(Ptr<ActorBase> actor, const std::string& boneName, float x, float y);
  static void BindSubParticleTracker(Ptr<VFXEffectHub> effect, Ptr<Transform> target);
  static void MonsterArmorBehitFx(Ptr<ActorBase> target);
  static void HeroArmorBehitFx(Ptr<ActorBase> target);
  static void MonsterArmorBreakFx(Ptr<ActorBase> attacker, Ptr<ActorBase> target);

  // Icons of the player's display. They are added to the list, whose size is the result.
  static int32_t GetBlessIconsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list);
  static int32_t GetTalentIconsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list);
  static int32_t GetAttrToResIconsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list);
  static int32_t GetPotentialsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list);
  static bool GetOnePotentialForDisplay(Ptr<PlayerObj> player, int32_t triggerIdx, ActorBuffUIShowStatus& status);
  static bool GetOneBlessIconForDisplay(Ptr<PlayerTriggerNode> trigger, ActorBuffUIShowStatus& status);
  static void triggerToBuffSt(Ptr<PlayerTriggerNode> trigger, ActorBuffUIShowStatus& status);
};

}  // namespace zarn
