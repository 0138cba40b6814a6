#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "framework/not_built.h"

namespace zarn {

void ActorFuncUtils::CreateHeiDong(Ptr<PlayerObj>, Fp2, Fp, Fp, const std::string&) { NOT_BUILT("ActorFuncUtils.CreateHeiDong"); }
void ActorFuncUtils::ApplyShadowChain(Ptr<PlayerObj>, Ptr<ActorBase>, Ptr<PlayerTriggerNode>, std::optional<Fp>) { NOT_BUILT("ActorFuncUtils.ApplyShadowChain"); }
bool ActorFuncUtils::CreateChuanCi(Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateChuanCi"); return {}; }
bool ActorFuncUtils::CreateYingziChongci(Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateYingziChongci"); return {}; }
bool ActorFuncUtils::CreateChuShou(Ptr<PlayerObj>, Fp, Fp, Fp, const Any&, Ptr<ActorBase>) { NOT_BUILT("ActorFuncUtils.CreateChuShou"); return {}; }
void ActorFuncUtils::CreateMPBall(Ptr<PlayerObj>, Fp2, Fp, std::optional<Fp>) { NOT_BUILT("ActorFuncUtils.CreateMPBall"); }
void ActorFuncUtils::CreateSPBall(Ptr<PlayerObj>, Fp2, Fp, std::optional<Fp>) { NOT_BUILT("ActorFuncUtils.CreateSPBall"); }
bool ActorFuncUtils::CreateHPBall_Fx(Ptr<PlayerObj>, Fp2, Fp) { NOT_BUILT("ActorFuncUtils.CreateHPBall_Fx"); return {}; }
bool ActorFuncUtils::CreateHPBall_Logical(Ptr<PlayerObj>, Fp2, Fp) { NOT_BUILT("ActorFuncUtils.CreateHPBall_Logical"); return {}; }
bool ActorFuncUtils::CreateHPBall(Ptr<PlayerObj>, Fp2, Fp) { NOT_BUILT("ActorFuncUtils.CreateHPBall"); return {}; }
void ActorFuncUtils::CreateHPBallAbsolute(Ptr<PlayerObj>, Fp2, Fp, std::optional<Fp>) { NOT_BUILT("ActorFuncUtils.CreateHPBallAbsolute"); }
bool ActorFuncUtils::CreateHPBall_rg(Ptr<PlayerObj>, Fp2, Fp, std::optional<Fp>) { NOT_BUILT("ActorFuncUtils.CreateHPBall_rg"); return {}; }
void ActorFuncUtils::CreateHPBall_rg_Ultra(Ptr<PlayerObj>, Fp2, Fp, std::optional<Fp>) { NOT_BUILT("ActorFuncUtils.CreateHPBall_rg_Ultra"); }
bool ActorFuncUtils::BreedRestoreHPOnBossKill(Ptr<PlayerObj>, int32_t) { NOT_BUILT("ActorFuncUtils.BreedRestoreHPOnBossKill"); return {}; }
Ptr<Component> ActorFuncUtils::BindVFXLink(Ptr<VFXEffectHub>, Ptr<ActorBase>, ActorBindPos, Vector3, Ptr<ActorBase>, ActorBindPos, Vector3, Fp, bool) { NOT_BUILT("ActorFuncUtils.BindVFXLink"); return {}; }
Ptr<Component> ActorFuncUtils::BindVFXLink_ChainStyle(Ptr<VFXEffectHub>, Ptr<ActorBase>, ActorBindPos, Vector3, Ptr<ActorBase>, ActorBindPos, Vector3, bool) { NOT_BUILT("ActorFuncUtils.BindVFXLink_ChainStyle"); return {}; }
Ptr<PlayerObj> BattleUtilsJs::SummonMonster(Ptr<ActorBase>, const SummonMonsterParams&) { NOT_BUILT("BattleUtilsJs.SummonMonster"); return {}; }
void BattleUtilsJs::PlayerWormHoleMove(Ptr<ActorBase>, Fp2, Fp2, Fp, Ptr<ActorBase>, std::optional<bool>, const std::string&) { NOT_BUILT("BattleUtilsJs.PlayerWormHoleMove"); }
void BattleUtilsJs::TeleportBulletsAfterPlayerSelfTeleport(Ptr<PlayerObj>, Ptr<BattleBase>) { NOT_BUILT("BattleUtilsJs.TeleportBulletsAfterPlayerSelfTeleport"); }
void BattleUtilsJs::TeleportSummonedPlayersAfterPlayerSelfTeleport(Ptr<PlayerObj>, Ptr<BattleBase>) { NOT_BUILT("BattleUtilsJs.TeleportSummonedPlayersAfterPlayerSelfTeleport"); }
void BattleUtilsJs::DestroySummonedPlayersByCaster(Ptr<PlayerObj>, Ptr<BattleBase>, bool) { NOT_BUILT("BattleUtilsJs.DestroySummonedPlayersByCaster"); }
void BattleUtilsJs::CheckFixMonsterOutsideBounds() { NOT_BUILT("BattleUtilsJs.CheckFixMonsterOutsideBounds"); }
void BattleUtilsJs::CheckFixPlayerSelfOutsideBounds() { NOT_BUILT("BattleUtilsJs.CheckFixPlayerSelfOutsideBounds"); }
void BattleUtilsJs::InitPostProcess(Ptr<PlayerObj>) { NOT_BUILT("BattleUtilsJs.InitPostProcess"); }
void BattleUtilsJs::SetAvatarLight() { NOT_BUILT("BattleUtilsJs.SetAvatarLight"); }
void BattleUtilsJs::PlayerSelfPlayDeadAudio(Ptr<PlayerObj>) { NOT_BUILT("BattleUtilsJs.PlayerSelfPlayDeadAudio"); }
Ptr<PlayerObj> BattleUtilsJs::GetOtherPlayerObj(Ptr<PlayerObj>) { NOT_BUILT("BattleUtilsJs.GetOtherPlayerObj"); return {}; }
int32_t BattleUtilsJs::GetCurrentAp(Ptr<PlayerObj>) { NOT_BUILT("BattleUtilsJs.GetCurrentAp"); return {}; }
int32_t BattleUtilsJs::GetSanBuffCount() { NOT_BUILT("BattleUtilsJs.GetSanBuffCount"); return {}; }
std::optional<List<int32_t>> BattleUtilsJs::GetTeacherSkills(std::shared_ptr<const ::STFesActor>) { NOT_BUILT("BattleUtilsJs.GetTeacherSkills"); return {}; }
void BattleUtilsJs::tr4301_AddDamageByHealthFlaskUseCount(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>) { NOT_BUILT("BattleUtilsJs.tr4301_AddDamageByHealthFlaskUseCount"); }
void BattleUtilsJs::tr4302_AddDamageByBlessSerieCount(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>) { NOT_BUILT("BattleUtilsJs.tr4302_AddDamageByBlessSerieCount"); }
void BattleUtilsJs::tr4310_AddDamageBySanBuffCount(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, int32_t) { NOT_BUILT("BattleUtilsJs.tr4310_AddDamageBySanBuffCount"); }
void BattleUtilsJs::tr4312_AddMaxHpByPerfectTimes(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, int32_t) { NOT_BUILT("BattleUtilsJs.tr4312_AddMaxHpByPerfectTimes"); }
void BattleUtilsJs::tr4313_AddDamageByDoubleBlessCount(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, int32_t) { NOT_BUILT("BattleUtilsJs.tr4313_AddDamageByDoubleBlessCount"); }
void BattleUtilsJs::tr4314_AddDamageByCurrentCoin(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>, int32_t) { NOT_BUILT("BattleUtilsJs.tr4314_AddDamageByCurrentCoin"); }
void BattleUtilsJs::tr9014_AddAtkDamageByHpMax(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>) { NOT_BUILT("BattleUtilsJs.tr9014_AddAtkDamageByHpMax"); }
void BattleUtilsJs::tr9015_AddSkillDamageByHpMax(Ptr<PlayerObj>, Ptr<PlayerTriggerNode>) { NOT_BUILT("BattleUtilsJs.tr9015_AddSkillDamageByHpMax"); }
int32_t BattleUtilsJs::GetBlessSerieCount(Ptr<PlayerObj>) { NOT_BUILT("BattleUtilsJs.GetBlessSerieCount"); return {}; }
void BattleUtilsJs::ApplyPotentialDamageAttrToPlayer(const List<uint32_t>&, Ptr<PlayerObj>) { NOT_BUILT("BattleUtilsJs.ApplyPotentialDamageAttrToPlayer"); }
void BattleUtilsJs::BuffAddHpMaxOrShield_5101(Ptr<PlayerObj>, Fp, Fp, Fp) { NOT_BUILT("BattleUtilsJs.BuffAddHpMaxOrShield_5101"); }
void BattleUtilsJs::SubossAddBuffTeam() { NOT_BUILT("BattleUtilsJs.SubossAddBuffTeam"); }
void BattleUtilsJs::DisablePassiveBless() { NOT_BUILT("BattleUtilsJs.DisablePassiveBless"); }
void BattleUtilsJs::ShowBattleFtgVADTeam() { NOT_BUILT("BattleUtilsJs.ShowBattleFtgVADTeam"); }
void BattleUtilsJs::ShowBattleFtgLeijiTeam() { NOT_BUILT("BattleUtilsJs.ShowBattleFtgLeijiTeam"); }
void BattleUtilsJs::DeleteHuDie() { NOT_BUILT("BattleUtilsJs.DeleteHuDie"); }
void BattleUtilsJs::DeleteIceBullet() { NOT_BUILT("BattleUtilsJs.DeleteIceBullet"); }
Fp BattleUtilsJs::GenerateBossEliteMonsterOnce(Ptr<PlayerObj>, int32_t, bool, bool, bool) { NOT_BUILT("BattleUtilsJs.GenerateBossEliteMonsterOnce"); return {}; }
void BattleUtilsJs::DeleteEliteGenMonsters() { NOT_BUILT("BattleUtilsJs.DeleteEliteGenMonsters"); }

}  // namespace zarn
