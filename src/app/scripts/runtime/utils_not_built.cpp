#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "framework/not_built.h"

namespace zarn {

bool ActorFuncUtils::AddBuffSlow(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, int32_t, bool) { NOT_BUILT("ActorFuncUtils.AddBuffSlow"); return {}; }
bool ActorFuncUtils::AddBuffPoison(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, Fp, Fp, bool) { NOT_BUILT("ActorFuncUtils.AddBuffPoison"); return {}; }
bool ActorFuncUtils::AddBuffElec(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, Fp, bool) { NOT_BUILT("ActorFuncUtils.AddBuffElec"); return {}; }
bool ActorFuncUtils::AddBuff22151(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuff22151"); return {}; }
bool ActorFuncUtils::ScanFirePlayers(Ptr<PlayerObj>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.ScanFirePlayers"); return {}; }
bool ActorFuncUtils::AddBuffFire(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, Fp, bool) { NOT_BUILT("ActorFuncUtils.AddBuffFire"); return {}; }
bool ActorFuncUtils::AddBuffFire_bl(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, int32_t, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffFire_bl"); return {}; }
bool ActorFuncUtils::AddBuffHuoJingLing(Ptr<PlayerObj>, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffHuoJingLing"); return {}; }
bool ActorFuncUtils::AddBuffDark(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffDark"); return {}; }
bool ActorFuncUtils::AddBuffDelayPoison(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffDelayPoison"); return {}; }
bool ActorFuncUtils::AddBuffBlood(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffBlood"); return {}; }
bool ActorFuncUtils::AddBuffKillPoison(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, Fp, bool, bool) { NOT_BUILT("ActorFuncUtils.AddBuffKillPoison"); return {}; }
bool ActorFuncUtils::AddBuffLightMark(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp, bool) { NOT_BUILT("ActorFuncUtils.AddBuffLightMark"); return {}; }
bool ActorFuncUtils::AddBuffGuangdun(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffGuangdun"); return {}; }
bool ActorFuncUtils::AddBuffHot(Ptr<PlayerObj>, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffHot"); return {}; }
bool ActorFuncUtils::AddBuffMoveSpeed(Ptr<PlayerObj>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.AddBuffMoveSpeed"); return {}; }
bool ActorFuncUtils::DarkAgain(Ptr<PlayerObj>, Fp2, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.DarkAgain"); return {}; }
bool ActorFuncUtils::KillPoisonAgain(Ptr<PlayerObj>, Fp2, Fp, Fp, Fp, Fp, Fp, Fp, bool) { NOT_BUILT("ActorFuncUtils.KillPoisonAgain"); return {}; }
bool ActorFuncUtils::LightMarkHit(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp) { NOT_BUILT("ActorFuncUtils.LightMarkHit"); return {}; }
void ActorFuncUtils::ShowSlow(Ptr<PlayerObj>) { NOT_BUILT("ActorFuncUtils.ShowSlow"); }
void ActorFuncUtils::CreateDianqiu(Ptr<PlayerObj>, Fp, Fp, Fp, const std::string&, Ptr<PlayerTriggerNode>, Fp) { NOT_BUILT("ActorFuncUtils.CreateDianqiu"); }
void ActorFuncUtils::CreateDianqiu_shadow(Ptr<PlayerObj>, Fp, Fp, Fp, const std::string&, Ptr<PlayerTriggerNode>) { NOT_BUILT("ActorFuncUtils.CreateDianqiu_shadow"); }
void ActorFuncUtils::CreateTrackDianqiu(Ptr<PlayerObj>, Fp, Fp, Fp, const std::string&, Ptr<PlayerTriggerNode>, Fp, Ptr<ActorBase>, int32_t) { NOT_BUILT("ActorFuncUtils.CreateTrackDianqiu"); }
bool ActorFuncUtils::CreateMaiChong(Ptr<PlayerObj>, Fp2, Fp, Ptr<ActorBase>, int32_t, Fp, const std::string&) { NOT_BUILT("ActorFuncUtils.CreateMaiChong"); return {}; }
bool ActorFuncUtils::CreateMaiChong_rc(Ptr<PlayerObj>, Fp2, Fp, Ptr<ActorBase>, int32_t, Fp) { NOT_BUILT("ActorFuncUtils.CreateMaiChong_rc"); return {}; }
void ActorFuncUtils::CreateShandianlian(Ptr<PlayerObj>, Fp2, Ptr<ActorBase>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateShandianlian"); }
void ActorFuncUtils::ShandianlianGuozai(Ptr<PlayerObj>, Ptr<ActorBase>, Ptr<ActorBase>, Fp, Fp) { NOT_BUILT("ActorFuncUtils.ShandianlianGuozai"); }
void ActorFuncUtils::CreateLuolei(Ptr<PlayerObj>, Fp2, Fp, Chain, int32_t, bool, int32_t) { NOT_BUILT("ActorFuncUtils.CreateLuolei"); }
void ActorFuncUtils::CreateLeiYun(Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateLeiYun"); }
void ActorFuncUtils::CreateShandianTuteng(Ptr<PlayerObj>, Fp2, Fp, Fp, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreateShandianTuteng"); }
void ActorFuncUtils::CreatePoisonFogEruption(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreatePoisonFogEruption"); }
void ActorFuncUtils::CreatePoisonFogLowerResist(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreatePoisonFogLowerResist"); }
bool ActorFuncUtils::CreatePoisonZone(Ptr<PlayerObj>, Ptr<PlayerObj>, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreatePoisonZone"); return {}; }
void ActorFuncUtils::CreatePoisonDragon(Ptr<PlayerObj>, Fp, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreatePoisonDragon"); }
void ActorFuncUtils::CreateDuDan(Ptr<PlayerObj>, Fp2, Fp, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateDuDan"); }
bool ActorFuncUtils::CreateDuYe(Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateDuYe"); return {}; }
void ActorFuncUtils::CreateDuWu(Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateDuWu"); }
void ActorFuncUtils::CreateDuWuNew(Ptr<PlayerObj>, Fp2, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateDuWuNew"); }
void ActorFuncUtils::ApplyPoisonToOtherEnemies(Ptr<Buff>, Ptr<ActorBase>, int32_t) { NOT_BUILT("ActorFuncUtils.ApplyPoisonToOtherEnemies"); }
void ActorFuncUtils::CreateSlm(Ptr<PlayerObj>, Fp2, Fp2, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreateSlm"); }
bool ActorFuncUtils::CreateDuHuan(Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateDuHuan"); return {}; }
bool ActorFuncUtils::CreateDuHuanNew(Ptr<PlayerObj>, Fp2, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateDuHuanNew"); return {}; }
void ActorFuncUtils::CreateBingBaoStorm(Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateBingBaoStorm"); }
void ActorFuncUtils::CreateBingBaoCrystal(Ptr<ActorBase>, Fp2, Fp, Fp, Fp2, const std::string&) { NOT_BUILT("ActorFuncUtils.CreateBingBaoCrystal"); }
void ActorFuncUtils::CreateOrUpdateXuanBingJian(Ptr<PlayerObj>) { NOT_BUILT("ActorFuncUtils.CreateOrUpdateXuanBingJian"); }
void ActorFuncUtils::CreateBingzhui(Ptr<PlayerObj>, Fp2, Fp, std::optional<Fp>, int32_t) { NOT_BUILT("ActorFuncUtils.CreateBingzhui"); }
void ActorFuncUtils::CreateFireRoad(Ptr<PlayerObj>, Fp2, Fp) { NOT_BUILT("ActorFuncUtils.CreateFireRoad"); }
void ActorFuncUtils::CreateDiLei(Ptr<PlayerObj>, Fp2, Fp, Chain, int32_t) { NOT_BUILT("ActorFuncUtils.CreateDiLei"); }
void ActorFuncUtils::CreateHuoHuan(Ptr<PlayerObj>, Fp2, Fp, Chain, int32_t, Fp) { NOT_BUILT("ActorFuncUtils.CreateHuoHuan"); }
void ActorFuncUtils::CreateHuoDan(Ptr<PlayerObj>, Fp2, Fp2, Fp, Chain, int32_t) { NOT_BUILT("ActorFuncUtils.CreateHuoDan"); }
void ActorFuncUtils::CreateHuoZhong(Ptr<PlayerObj>, Fp, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateHuoZhong"); }
bool ActorFuncUtils::CreateShanGuang(Ptr<PlayerObj>, Fp2, Fp, Fp, int32_t, Chain, int32_t) { NOT_BUILT("ActorFuncUtils.CreateShanGuang"); return {}; }
void ActorFuncUtils::CreateGuangQiang(Ptr<PlayerObj>, Fp2, Fp, Fp, Chain, int32_t, Fp) { NOT_BUILT("ActorFuncUtils.CreateGuangQiang"); }
void ActorFuncUtils::CreateGuangZhen(Ptr<PlayerTriggerNode>, Ptr<PlayerObj>, Fp2, Fp, Fp) { NOT_BUILT("ActorFuncUtils.CreateGuangZhen"); }
bool ActorFuncUtils::CreateGuangBo(Ptr<PlayerObj>, Fp2, Fp, Fp, Fp, Fp, std::optional<Fp>) { NOT_BUILT("ActorFuncUtils.CreateGuangBo"); return {}; }
void ActorFuncUtils::CreateRenHuan(Ptr<PlayerObj>, Fp2, Fp, Chain, int32_t) { NOT_BUILT("ActorFuncUtils.CreateRenHuan"); }
bool ActorFuncUtils::CreateFeiJian(Ptr<PlayerObj>, Fp2, Fp2, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreateFeiJian"); return {}; }
void ActorFuncUtils::CreateFengBao(Ptr<PlayerObj>, Fp2, Fp, Fp, int32_t) { NOT_BUILT("ActorFuncUtils.CreateFengBao"); }
Ptr<BulletObj> ActorFuncUtils::CreateFeiDao(Ptr<PlayerObj>, Fp2, Fp2, Ptr<ActorBase>) { NOT_BUILT("ActorFuncUtils.CreateFeiDao"); return {}; }
void ActorFuncUtils::CreateFeiDaoByFJ(Ptr<ActorBase>, Fp2, Fp2, Fp, Ptr<PlayerObj>) { NOT_BUILT("ActorFuncUtils.CreateFeiDaoByFJ"); }
void ActorFuncUtils::CreateFeiDaoByLL(Ptr<ActorBase>, Fp2, Fp2, Fp, Ptr<PlayerObj>, std::optional<Fp2>) { NOT_BUILT("ActorFuncUtils.CreateFeiDaoByLL"); }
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
