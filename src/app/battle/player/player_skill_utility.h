/*
 * Declares a set of static functions that hold the rules of skills: whether one may be cast, which
 * input fits it, which config row applies and how its button is filled. They share no state, so
 * each call depends on its arguments and the battle data reached through them or through globals.
 * Rows and skills found come back as Ref and are empty when nothing matches.
 */
#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Declared without a definition to keep the config headers out of here. Code that reads these rows
// must include their headers itself.
class SkillAttrFixedPointWrap;
class SkillFromTeacherFixedPointWrap;

// The rules of skills.
struct PlayerSkillUtility {
  // Looks at the first MP entry of the row alone; further entries are ignored.
  static int32_t GetSkillFirstMpSlot(const Ref<SkillActivateFixedPointWrap>& conf);
  static void GetSkillCastRequires(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player, bool& activeStateValid, bool& groundValid,
                                   bool& mpValid);
  static bool CheckSkillCanCast(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player, bool checkActiveState, bool checkOnGround,
                                bool checkMP);
  static bool CheckPlayerSkillInputDir(Ptr<ActorBase> actor, SkillInputDirType dirType);
  static bool StrictMatchPlayerSkillInputDir(Ptr<PlayerObj> player, Vector2 inputDir, SkillInputDirType dirType);
  static Ref<SkillAttrFixedPointWrap> GetSkillAttrLerp(uint32_t actorId, int32_t group, int32_t attrOrder, Fp level);
  static Ref<SkillActivateFixedPointWrap> TeacherSkillToSkillActivate(int32_t actorId,
                                                                      const Ref<SkillFromTeacherFixedPointWrap>& row,
                                                                      int32_t group);
  static void TipSkillMpNotEnough(Ptr<PlayerObj> player, int32_t group);
  static bool CheckNextSkillPreOrderOK(Ptr<PlayerObj> player, Ptr<PlayerSkillChain> chain, Ptr<PlayerSkill> skill);
  static Ref<PlayerSkill> FindSkillByPotential(uint32_t potentialId, Ptr<PlayerObj> player);  // that needs it
  static Ptr<PlayerSkillChain> GetSkillChainByPotential(uint32_t potentialId, Ptr<PlayerObj> player);
  // How far buttons are filled. Values are added to the list.
  static bool IsSkillReady(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player);
  // A null skill or player leaves the list untouched, so values from an earlier call remain unless
  // the caller clears it.
  static void GetSkillMpProgress(Ptr<PlayerSkill> skill, Ptr<PlayerObj> player, List<float>& progress);
  static void GetPotentialCD(uint32_t potentialId, Ptr<PlayerObj> player, List<float>& progress);
  static bool CheckShowCD(Ptr<PlayerTriggerNode> trigger);
};

}  // namespace zarn
