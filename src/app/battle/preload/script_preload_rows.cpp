#include "app/battle/preload/script_preload_rows.h"

namespace zarn {

// A line names a function and what it may spawn, in that order. `$key` is the value of that key in the call's
// parameters, and nothing when it isn't there. Who writes a function that spawns something adds its line here.
const std::array<std::string_view, 4> scriptPreloadRows = {
    R"([ActorFuncs]
AddBuff: buff $buff
AddBuffByTr3447: buff 34471
AddBuffByTr3448: buff 2102, buff 22341
AddBuffWhenHighSpeedDrop: buff 1204, buff 2103
AddBuff_rg: buff 1103_ot_teacher, buff rg_SkillHitAddHPR, buff rg_teacher_dam
AddBuff_teacher: buff $buff
AddMotion: buff nogravity
AddMotionIfFlyMonster: buff 3003
BeUltraKill: buff player_ultra_kill_success
BehitAddBuff_weak_boss: buff wind_resist_weak
BehitByBulletConvert: bullet $bullet_id
BulletFan: bullet $bullet_id
BulletHitAddCasterBuffForChangeAction: buff $buff
CasterAddBuff: buff $buff
ChangeAction: buff scriptcd
ChangeActionWhenHighSpeedDrop: buff 2103
ChangeSkill: effect $effect
CreateBingZhuiByTr2256: bullet 800003
CreateBingci: buff 1204, bullet 800003
CreateBingciFaShe: buff 1204, bullet 800003
CreateBullet: bullet $bullet_id
CreateBulletAndAddBuffWhenHighSpeedDrop: buff 64381, bullet $bullet_id
CreateBulletAtMoveBound: bullet $bullet_id
CreateBulletIfTriggerChange: bullet $bullet_id
CreateBulletShootRootCasterTarget: buff mi_D_cd, bullet $bullet_id
CreateBullet_2286: bullet 800003
CreateBullet_2464: bullet 800001
CreateBullet_2468: bullet 800001
CreateBullet_2469: buff 3023_11, buff 35261_end, bullet 800004
CreateBullet_2472: bullet 800001
CreateBullet_3321: buff 33041, buff 33041_count, buff 33211, bullet 800005
CreateBullet_3344: buff 24771, buff 33251, buff 33361, bullet 800005
CreateBullet_3354: buff 24771, buff 33251, buff 33361, bullet 800005
CreateBullet_summon: bullet 800000
CreateHuoHuanByTr2454: bullet 800001
CreateHuoJingLing: buff 24551_lifetime, buff 24651, bullet 800001
CreateIceRoleAndAction: buff shadow_player_12411
CreateLuoleiByTr2107: buff 21401, bullet 800002
CreateLuoleiByTr2160: buff 21401, bullet 800002
CreateOverhitBomb: bullet 800000
CreateRenHuanByTr3253: bullet 800009
CreateRoleAndAction: buff shadow_player_12511
CreateShanGuangByTr3544: buff 3023_11, buff 35261_end, bullet 800004
CreateShanguangByTr3525: buff 3023_11, buff 35261_end, bullet 800004
CreateXuanRen: bullet 800009
DodgeBehit: effect Common/energy_005a
DrillBossMorve1SummonCircle: bullet 3553
DropendAndCreateBullet: bullet 10040101
DudanDuye: buff 24771, buff 33251, buff 33361, bullet 800005
EggsSummonZz: effect Monster/Grimhold/morve_egg1_boom_01
ExtraHitTargetByBox: effect $effect
FlyingThunderGod: buff 2710_pvp, buff 2710_pvp_used, buff chongdong_pvp, bullet $bullet_id
GroundFire: bullet 800001
Heidong_open: buff 1204, buff 32441_end, buff 34351, buff 34351_big, bullet 800002, bullet 800009
Hit_morve_attack_PB_EX: bullet 800002
KillSelfAndCreateBullet: bullet $bullet_id
LightningShock: bullet 800002
MorePoisonBall: buff 33221, bullet 800005
MoveToTargetPosIfTooFar: buff 3010_delete
OnThunderTotemHit: bullet 800002
PoisonZoneReapetAddBuff: buff 23121_tag
ScanBulletAndAddBuff: buff $Buff
ScanBulletConvert: bullet $bullet_id
ScanBulletConvert2481: bullet $bullet_id
ScanBulletsAndCreateBullet: bullet $bullet_id
ScanOtherPlayerAndAddBuff: buff $buff
ScanTargetAndAddBuff: buff $buff
ScanTargetAndAddBuffDelayPoison: buff 1126, buff 33401
ScanTargetAndCreateBullet: bullet $bullet_id
ScanTargetAndCreateBulletShoot: bullet $bullet_id
ScanTargetAndCreateBulletShoot_AttackerFirst: bullet $bullet_id
ScanTargetAndCreateBulletShoot_BackFirst: bullet $bullet_id
ScanTargetAndCreateBulletShoot_MustCreate: bullet $bullet_id
ScanTargetAndCreateBullet_MustCreate: bullet $bullet_id
ScanTargetListAndCreateBullet: bullet $bullet_id
ScanTargetNumAndCasterAddBuff: buff $buff
SkillJumpDownStart: buff noplatformcollision
SkillJumpStart: buff noplatformcollision
SmokePvp: buff 2707_pvp, bullet $bullet_id
SummonNpc: buff 2209, monster $id
SummonNpc_ZzElite: buff 2209, monster $id
TargetAddBuff: buff $Buff
Teacher_es_BulletHit: buff es_teacher_debuff
Teacher_jn_ice_sword: buff 2107_start
TeleportToAlly_Finish: effect Common/blank_602
TestDianQiu: bullet 800002
Tr10001_BulletHit: buff 10001
Tr11051_BulletHit: buff 2102, buff 22341
Tr21011_BulletHit: buff 1126, buff 33401, bullet 800002
Tr21521_BulletHit: buff 21521
Tr21531_BulletHit: buff 2303, buff 24771, buff 33251, buff 33361, bullet 800004, bullet 800005
Tr21791_BulletHit: buff 10001, buff 1126, buff 2102, buff 22341, bullet 800003
Tr22121_BulletHit: buff 2102, buff 22341
Tr22131_BulletHit: buff 2101, buff 2102, buff 22341
Tr22151_BulletHit: buff 2102, buff 22341
Tr22271_BulletHit: buff 10001
Tr22681_BulletHit: buff 2102, buff 22341, bullet 800003
Tr22741_BulletHit: buff 2101, buff 2102, buff 22341
Tr22741_BulletHit_Interval: buff 2102, buff 22341
Tr22861_BulletHit: buff 2102, buff 22341
Tr23071_BulletHit: buff 1119, buff 1123
Tr24011_BulletHit: buff 1116
Tr24061_BulletHit: buff 1116, buff 2100
Tr24101_BulletHit: buff 1116
Tr24111_BulletHit: buff 1116
Tr24271_BulletHit: buff 1116
Tr2441_BulletHit: buff 1116
Tr24431_BulletHit: buff 24731
Tr24451_BulletHit: buff 24451_DamReduce
Tr24551_BulletHit: buff 24571, bullet 800001
Tr24601_BulletHit: buff 1116, buff 32581_count
Tr24641_BulletHit: buff 1116
Tr24691_BulletHit: buff 35021
Tr32681_BulletHit: bullet 800002, bullet 800009
Tr33041_BulletHit: buff 1126, buff 33651
Tr33171_BulletHit: buff 1126, buff 33401
Tr33361_BulletHit: buff 1126, buff 33401
Tr33551_BulletHit: buff 1126
Tr33561_BulletHit: buff 1126
Tr33661_BulletHit: buff poison_dragon_hit_stack
Tr35011_BulletHit: buff 2100, buff 2102, buff 22341, bullet 800004
Tr35021_BulletHit: buff 35021
Tr35041_BulletHit: buff 35021
Tr35061_BulletHit: buff 2102, buff 22341
Tr35211_BulletHit: buff 2100, buff 35371, bullet 800004
UseHealthFlaskSucc: buff 1100, buff 90071_armor, buff 90071_damAdd, buff 90071_mp, buff 90071_speed
ZZZoneEffect: bullet 35701001
countdownBombChangeTarget: buff 80671, buff 80671_cd
dudan_BulletHit: buff 1126
duye_dimian_BulletHit: buff 1126, buff 30051_count
randomBulletInCameraBounds: bullet $bullet_id
randomBulletInRange: bullet $bullet_id
skillAirRepeatBullet: bullet $bullet_id
tkBehitBulletConvert: bullet $bullet_id
)",
    R"([TriggerFuncs]
tr1041: effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr1048: effect Hit/mhcr2_attack2_01a
tr1058: buff 2408, effect Common/portal_206_01
tr1059: effect Hit/buff_656
tr1078: effect Common/buff_643
tr1099: bullet 800003
tr1100: buff 2102, buff 22341
tr1104: bullet 800003
tr1105: bullet 800003
tr1113: bullet 800004
tr1114: effect Common/buff_642
tr1115: effect Common/buff_642
tr1122: effect Common/buff_643
tr1123: bullet 800005
tr1124: effect Common/buff_651
tr1132: buff 11321
tr1138: effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr1161: bullet 10280102
tr1163: buff 11631
tr1166: effect Hit/mhcr2_attack2_01a
tr1184: effect Hit/buff_656
tr1192: buff 11221, bullet 1006, effect Common/buff_643_1
tr1206: bullet 102502
tr1258: buff 12581
tr1308: buff 13081
tr1317: buff 2107_start
tr2101: bullet 800002
tr2104: bullet 800002
tr2105: bullet 800002
tr2106: bullet 800002
tr2109: bullet 800002
tr2111: buff 10001
tr2113: bullet 800002
tr2114: bullet 800002
tr2115: buff 21401, bullet 800002
tr2116: buff 21401, bullet 800002
tr2117: buff 21311, bullet 800002
tr2125: buff 21401, bullet 800002
tr2128: bullet 800002
tr2130: buff 21311, buff 3023_11, bullet 800002, bullet 800003
tr2145: buff 10001
tr2146: buff 21401, bullet 800002
tr2149: buff 2100
tr2150: buff 21501_delay
tr2154: buff 21541, buff 22681, buff 24331, buff 24661, bullet 800002
tr2156: bullet 800002
tr2157: bullet 800002
tr2161: bullet 800002
tr2167: buff 21521
tr2168: buff 10001
tr2170: buff delay_destroy_self_totem
tr2203: buff 2102, buff 22341
tr2206: effect Common/buff_609_01
tr2212: bullet 800003
tr2227: bullet 800003
tr2234: buff 22341
tr2238: bullet 800003
tr2239: buff 22391
tr2247: buff 2101
tr2252: buff 22521, bullet 800003
tr2254: bullet 800003
tr2263: bullet 800003
tr2264: buff 22641
tr2266: buff 2102, buff 22341
tr2267: bullet 800003
tr2268: buff 22681
tr2269: buff 22681
tr2301: buff 1119, buff 1123
tr2307: bullet 800005, effect Common/buff_651
tr2313: bullet 800005, effect Common/buff_651
tr2401: bullet 800001
tr2402: buff 1116
tr2406: bullet 800001
tr2410: bullet 800001
tr2411: bullet 800001
tr2412: buff 24121
tr2415: bullet 800001
tr2416: buff 26011, buff 26011_debuff, buff 26021_bati
tr2418: bullet 800001
tr2419: buff 24191, buff 24331, buff 3023_11, buff 35261_end, bullet 800001, bullet 800004
tr2427: buff 24271, bullet 800001
tr2441: buff 24411
tr2442: bullet 800001
tr2443: buff 24431_cdeffect, bullet 800001
tr2445: bullet 800001
tr2450: bullet 800001
tr2455: buff 24551
tr2471: bullet 800001
tr2482: bullet 800001
tr2501: buff 1124
tr2508: buff 25081, bullet 800004, effect Benediction/virus/benediction_virus_007, effect Benediction/virus/benediction_virus_008
tr2601: buff 26011, buff 26011_debuff, buff 26021_bati
tr2702: bullet 800004
tr2703: bullet 800002
tr2704: buff 25081, bullet 800004, effect Benediction/virus/benediction_virus_007, effect Benediction/virus/benediction_virus_008
tr2801: buff 2203
tr2803: bullet 800005, effect Common/buff_651
tr2901: buff 1202
tr3001: buff 30011, buff 30011_attack, bullet 800007
tr3101: buff 31011, bullet 800008
tr3201: buff 1118, buff 32201_count
tr3204: buff 32041, bullet 3505, bullet 800009
tr3215: buff 32151
tr3225: bullet 800009
tr3227: buff 32391
tr3237: bullet 800009
tr3239: buff 32391
tr3241: buff 32411, buff 32411_count, bullet 800009
tr3243: bullet 800009
tr3244: buff 1204, buff 32441_end, bullet 800009
tr3245: buff 1204, buff 32441_end, bullet 800009
tr3254: buff 1204, buff 32441_end, bullet 800009
tr3259: bullet 800009
tr3264: buff 1204, buff 32441_end, bullet 800009
tr3266: bullet 800009
tr3269: buff 34681
tr3270: buff 34681, bullet 800009
tr3272: buff 34681, bullet 800009
tr3301: buff 1126, buff 33401
tr3303: bullet 800005
tr3304: buff 33041, buff 33041_count, buff 33211, bullet 800005
tr3309: buff 1126, buff 33401, bullet 800005, effect Benediction/Poison/venom_poison_007
tr3320: buff 33201
tr3322: buff 33221, bullet 800005
tr3327: buff 24771, buff 33251, buff 33361, bullet 800005
tr3330: buff 24771, buff 33251, buff 33361, bullet 800005
tr3331: buff 33221, bullet 800005
tr3336: buff 33361, bullet 800005
tr3348: buff 1126, buff 33401
tr3352: buff 24771, buff 33251, buff 33361, bullet 800005
tr3353: buff 33221, bullet 800005
tr3355: buff 33551_Stack
tr3358: buff 1126, bullet 800005, effect Benediction/Poison/venom_poison_007
tr3359: buff 33361, bullet 800005
tr3360: buff 33601, effect Benediction/Poison/venom_poison_boom_002
tr3361: buff 32431, buff 33171_end, bullet 800005
tr3364: buff 24771, buff 33251, buff 33361, bullet 800005
tr3366: buff poison_dragon, buff timer, bullet 8000051
tr3401: buff shadow_player_caster
tr3402: bullet 800010
tr3403: buff 21561, buff 34031, buff 34201, buff 34221, buff 34221_reduce
tr3413: buff 34131
tr3414: buff 34141
tr3415: buff shadow_dark_damage, buff shadow_player_3415
tr3416: buff 34241
tr3417: buff 3008_addhp, buff nogravity, buff shadow_player_3417
tr3418: buff 3008_addhp, buff nogravity, buff shadow_player_3418
tr3429: buff 3010, bullet 800010
tr3431: buff 34311, buff 34311_count
tr3433: buff 34331
tr3434: buff 34341
tr3435: buff 34351_end
tr3451: buff 34241, effect Role/Ninja/ninja_smoke_01
tr3457: buff 34571
tr3458: buff 34571
tr3501: buff 2303, bullet 800004
tr3502: bullet 800004
tr3503: buff 3008_addhp, buff nogravity
tr3504: buff 35261_end, bullet 800004
tr3508: buff 3023_11, buff 35261_end, bullet 800004
tr3521: buff 35211, buff 35211_count
tr3525: bullet 800004
tr3526: buff 3023_11, buff 35261_end, bullet 800004
tr3527: buff 35021
tr3531: buff 3023_11, buff 35261_end, bullet 800004
tr3532: buff 35321
tr3547: buff 2303, bullet 800004
tr3549: buff 2303, bullet 800004
tr3550: bullet 800004
tr3555: buff 3023_11, buff 35261_end, bullet 800004
tr4101: bullet 800004
tr4117: buff 41171
tr4305: buff 43051
tr5027: buff 50271
tr5034: buff 2301_ha, buff 2306, buff 3021, buff 50341_pre, effect Common/Shield_behit
tr5034old: buff 50341
tr5036: buff 50361
tr5036old: buff 50361
tr5037: effect Hit/buff_656
tr5038old: buff 50381
tr5039: buff 50391_skill
tr5041: bullet $bullet_id
tr5042: buff 50421, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr5043: buff rc_bat_stack, effect Role/Rc/rc_bat_001, bullet $bullet_id
tr5044: buff 50441
tr5045: buff 50451_lifetime, buff 50451_pvp, bullet $bullet_id
tr5046: buff 50461
tr5050: buff $buff, buff $id
tr5051: bullet 100037
tr5102: buff 51021
tr5107: buff 51071, buff 51071_jianshang
tr5110: buff 51101
tr5111: buff 51111, buff 51111_hpmax
tr5112: effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr5113: buff 51131
tr5114: buff 2203
tr5115: effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr5117: buff 5103, buff 51171
tr5118: buff 51181
tr5120: effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr6434: buff skill_bullet_time, bullet 10040102
tr6439: buff rc_3024_sp
tr6591: buff selka_excution_ok
tr6725: buff bl_fire
tr7102: buff 71021
tr7202: buff 72021
tr7306: buff 1202
tr7308: buff 73081
tr8009: bullet 800000
tr8010: bullet 800002
tr8014: bullet 800000
tr8033: bullet 3553
tr8035: buff 80351
tr8037: buff 80131_new
tr8039: buff 80391_delete, bullet 800000
tr8040: bullet 800008
tr8048: buff 80481
tr8064: buff 80641, buff 80641_safe
tr8067: buff 80671, buff 80671_changeStage, bullet 800000
tr8202: buff 82021
tr8204: buff 82041
tr8207: buff 82071
tr8210: buff 82101
tr8302: bullet 1006, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr8303: buff 83031
tr8313: buff 83131
tr8315: buff 2100
tr8318: buff 83181, buff 83181_count
tr8323: bullet 800000
tr8502: buff 2100_event
tr8505: effect Common/buff_Mp_01
tr8510: buff 85101, effect Common/buff_Hp_01
tr8607: effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
tr8901: buff 89011
tr8904: buff 1112_pvp_chain9
tr9112: effect Common/buff_Mp_01
tr9113: buff 11221, buff 91131, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2
)",
    R"([BuffFuncs]
33551_Added: buff 1126
33551_End: buff 33361, bullet 800005
AddBuff: buff $buff, buff $id
AddBuffIfTrigger: buff $id
AddBuffQueued: buff $id
AddBuffRelationStack: buff $buff, buff $id
AddBuffRelationStrength: buff $buff, buff $id
AddBuffWhenHit: buff $id
AddBuffWhenHitIfTrigger: buff $id
AddBuff_3014_eff: buff 3014_eff
AddBuff_3014_eff_selka: buff 3014_eff_selka
AddBuff_3025_eff: buff 3025_eff
AutoSummonRepeat: bullet 800000
BeHit_10001: effect Benediction/Lightning/benediction_lightning_05, effect Common/buff_609_01
BeHit_27011: effect $effect
BeHit_34571: buff 34571, buff 35021
BeHit_80471: effect Common/hit_606_common
BeHit_80521: effect Common/hit_606_common
BeHit_teacherSkill_ha: buff 3008_addhp, buff teacherSkill_time, effect Hit/mhcr2_attack2_01a
Behit2101: effect Common/buff_609_01
Behit_12911_target: buff $id
Behit_13131: buff 13131_atk, effect Role/Jn/jn_hit_010
Behit_2102_kk: buff 2102_kk_ot
Behit_35501: buff 21501_delay, buff 3023_11, buff 35261_end, buff 35561, bullet 800004
Behit_51171: buff 2206
Behit_80041: buff 3018_stopAI_always, buff 80041_hp
Behit_80041_selka: buff 3018_stopAI_always, buff 80041_hp, buff selka_aside_l14_delay
Behit_80351: buff 2001, buff 2301
Behit_85031: buff 85031
Behit_85041: buff 85041
Behit_85121: buff 85121_delayDam
Behit_86121: buff 2206
Behit_BigEyeTask: buff BigEyeTask_Player
Behit_BigTreeTask: buff BigTreeTask_Player
Behit_BossBeKillTask: buff BossBeKillTask_Player
Behit_dodge: bullet 800004, effect Common/energy_005a
Behit_dodge_hz: buff 2206_replace2, buff 3003_NoPlaform, buff nogravity, bullet 10140101, bullet 800004, effect Common/energy_005a
Behit_dodge_hz_dashS_skill: buff 2206_replace2, bullet 800004, effect Common/energy_005a
Behit_selka_excution: buff selka_excution_ok
Behit_selka_shield: buff selka_excution_ok, buff selka_shield, effect $effect
Behit_level10_aside: buff selka_aside_l10
Behit_level14_aside: buff selka_aside_l14, buff selka_aside_l14_baby
Behit_level15_aside: buff selka_aside_l15
Behit_level15_aside_sp: buff selka_aside_l15_fail, buff selka_aside_l15_sp
Behit_level7_aside: buff selka_aside_l7, buff selka_aside_l7_baby
Behit_mi_623B_shieldbar_weakboss: buff wind_resist_weak
Behit_teacherSkill_morve: effect Hit/mhcr2_attack2_01a
Behit_ukbossrecover: effect Benediction/Ice/buff_ice_010
BigTreeBehit: effect Hit/mhcr2_parry1_02, effect Monster/Bigtree/bigtree_hit_01, effect Monster/Bigtree/bigtree_hit_05, effect Monster/Bigtree/bigtree_hit_06
CasterFrezWhenHitArmorAndSetAlwaysUpdate: effect Hit/Common_hit_Ptk_001
ChangeBuffAndCreateBulletWhenAction: bullet 800001, buff $buff
ChangeBuffWhenAction: buff $buff
CreateBingCiByTr2257: bullet 800003
CreateBullet: bullet $bullet_id
CreateBullet_3405: buff 3010, bullet 800010
CreateBullet_shadow_monster: buff 3010, bullet 800010
CreateShadowPlayer_tk: buff $buff
Delay_22351: effect Benediction/Ice/buff_ice_012
Delay_23091: bullet 800005, effect Common/buff_651
Delay_24431: bullet 800001
Delay_33041: buff 33041, buff 33041_count, buff 33211, bullet 800005
Delay_33241: bullet 800005
Delay_33581: buff 2100
Delay_34031: buff 21561, buff 34031, buff 34201, buff 34221, buff 34221_reduce
Delay_34281: buff 34281_dam, buff nogravity, buff shadow_player_ore
Delay_35261: buff 3023_11, buff 35261_end, bullet 800004
Delay_54201: buff 54201_dam
Delay_80201_movecd: buff chongdong_2_monster
Delay_CreateShadow: buff 2207
Delay_shadow_player_3416: buff nogravity, effect Benediction/Dark/benediction_dark_022
Delay_shadow_player_3449: effect Benediction/Dark/benediction_dark_022
End1124: buff 1124, buff 1125
End1126: buff 1124, buff 1126_dam, buff 21401, buff 33221, bullet 800002, bullet 800005
End2101: buff 1103, effect Common/buff_609_01
End2203: buff 11781, buff 2203_times, bullet 800002
End2_21501: buff 21501
End2_24411: buff 24411
End2_32441: bullet 800001
EndBullet_shadow_monster: buff 3010, bullet 800010
End_10001: bullet 800002
End_2100: buff 2100_cd
End_2100_event: buff 2100_cd
End_2105: effect Monster/Bigtree/bigtree_hit_04
End_21271_Target: buff 21401, bullet 800002
End_21501: buff 21401, bullet 800002
End_21521: buff 21521_cd
End_2203: buff teacherSkill_hb
End_22231: bullet 800003
End_24811: buff 24271, bullet 800001
End_25081: buff 1124
End_3220: buff 1204, buff 32441_end, bullet 800009
End_32421: buff 32421_CreateBullet
End_32441: buff 1204, buff 32441_end, bullet 800009
End_33171: bullet 800005
End_33171_end: bullet 800005
End_33311: buff 33221, bullet 800005
End_33401: buff 33221, bullet 800005
End_33551: buff 33221, buff 33551_dam, buff 33601, bullet 800005, effect Benediction/Poison/venom_poison_boom_002
End_33561: buff 32431, buff 33171_end, bullet 800005
End_33601: buff 1126
End_33651: buff 33041, buff 33041_count, buff 33211, bullet 800005
End_34171: buff 3008_addhp, buff nogravity, buff shadow_player_3417
End_34351: bullet 800002, bullet 800010
End_3456: bullet 800010
End_35261: buff 35261_end, bullet 800004
End_51081: buff 51081_jianshang
End_80621: bullet 800000
End_80641: buff 80641_dam
End_83221: buff 83221_dam
End_HeadReplace: effect Role/Grimhold/grimhold_test_01, effect Role/Grimhold/grimhold_test_02
End_hz_quick_change: effect Role/Hzm/hzm_stand_02
End_selka_excution_ok: buff 11221, bullet 1006, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2, effect Common/buff_657, effect Common/buff_657_1, effect Common/buff_657_2
End_rg_UltraHitAddHPR_Save: buff rg_UltraHitAddHPR_ot
End_search_gi: buff stopai_gi
End_shadow_player_1037: bullet 10370101
End_shadow_player_3453: effect Benediction/Dark/benediction_dark_027
End_ukbossrecover: effect Common/buff_007
GenerateTotemLightChain: bullet 800002, effect Benediction/Lightning/benediction_lightning_04a
HBActionReplace_End: buff 1304, effect Role/Hb/BMG/hb_burst_02
Hit_21561: bullet 800002
Hit_24421: buff 1116
Hit_32411: bullet 800009
Hit_32421: bullet 800009
Hit_34041: effect Benediction/Dark/buff_dark_hit_01
Hit_34351: buff 1204, buff 32441_end, buff 34351, bullet 800002, bullet 800009
Hit_35211: buff 2100, buff 35371, bullet 800004
Hit_50391_fire: buff 1116
Hit_50451_slow: buff 2102, buff 22341
Hit_85031: buff 85031
Hit_selka_excution: buff selka_excution_enemy
Hit_rc_64361: buff $buff
Hit_rg_SkillHitAddHP: buff 11221, bullet 1006, effect Role/Rg/rg_buff_00, effect Role/Rg/rg_buff_01, effect Role/Rg/rg_buff_02
Hit_rg_UltraHitAddHPR: buff rg_hittimes, buff rg_UltraHitAddHPR_Save, effect Role/Rg/rg_buff_03_1
Hit_teacherSkill_bl_2: bullet 100022
Hit_teacherSkill_hb: bullet 100029
Kill_82091: effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
Kill_85041: buff 85041
Kill_morve_SkillA: buff morve_skillA_killnum
Kill_morve_summon_killnum: buff morve_summon_upgrade
Kill_rg_ultra_kill: buff rg_ultra_kill
PlayDodgeEff: effect Common/energy_005a
PlayEffect: effect $effect
PlaySceneEffect: effect $effect
RcCreateWindUpdate: bullet 10040101, effect Scene/text_603a
Reapet_2102: buff 1103, buff 2101
Reapet_2127: buff 21401, bullet 800002
Reapet_29041: buff 1124
Reapet_35251: buff 3023_11, buff 35261_end, bullet 800004
RefreshTreasureCondition: effect Scene/VAD_treasure_box_002, effect Scene/VAD_treasure_box_006
RepeatBullet_shadow_monster: buff 3010, bullet 800010
Repeat_10391: buff 10391_Self
Repeat_10401: buff 10401_Self
Repeat_10531: buff 10531_Self
Repeat_11471: buff 1119, buff 1123
Repeat_1196: bullet 10290101
Repeat_2105_stack: buff 2105, buff 2105_stack_mianyi
Repeat_21541: bullet 800002
Repeat_22131: bullet 800003
Repeat_22141: bullet 800003
Repeat_22461: bullet 800003
Repeat_22581: bullet 800003
Repeat_22611: bullet 800003
Repeat_22681: buff 1204, buff FallCertainDistanceAndClear3003, bullet 800003
Repeat_23031: buff 1119, buff 1123
Repeat_23091: buff 1119, buff 1123
Repeat_24011: buff 1116
Repeat_24111: bullet 800001, bullet 800003
Repeat_24121: bullet 800001
Repeat_24191: bullet 800001, bullet 800003
Repeat_24411: buff 24411_end, buff 3003_zudang, bullet 800001, bullet 800003
Repeat_24661: bullet 800001, bullet 800003
Repeat_24791: bullet 800001
Repeat_24801: buff 1116
Repeat_2700: bullet 800004
Repeat_3007: bullet 800002
Repeat_3008: buff 3008_slow_jn
Repeat_32431: buff 32431_cd, bullet 800009
Repeat_33171: buff 1126, buff 33401
Repeat_33251: buff 33251_end, bullet 800005
Repeat_33351: buff 33351
Repeat_33651: bullet 800005
Repeat_34351: buff 1204, buff 32441_end, buff 34351, bullet 800002, bullet 800009
Repeat_35561: buff 3023_11, buff 35261_end, buff 35561, bullet 800004
Repeat_72041: buff 27011, effect Common/buff_652
Repeat_72051: buff 1102, buff 2306, effect Common/buff_652
Repeat_80041: buff 3018_stopAI_always, buff 80041_hp, effect Common/buff_652
Repeat_80041_selka: buff 3018_stopAI_always, buff 80041_hp
Repeat_85031: buff 85031
Repeat_85041: buff 85041
Repeat_SearchlightDPoison: buff 24411_end, buff 3003_zudang, bullet 35440301
Repeat_TapBuffCheck: buff TapBuffL, buff TapBuffR
Repeat_arboss_down_addbuff: buff 3010
Repeat_bl_rebound_bullet: bullet 10220101, effect Role/Bl/bl_hit_04
Repeat_morve_change_mp_ot: buff 1304
Repeat_morve_hover_atk: buff morve_hover_maichong, bullet 10380101, bullet 800002
Repeat_morve_setPosByBullet: effect Role/Grimhold/morve_Atk_GreenB_1_up_02
Repeat_morve_speeduprule: buff 80061_morve
Repeat_dodge_hz_dashS_skill_buff: buff 3003_NoPlaform, buff nogravity, bullet 10140101
Repeat_guide_scan: buff guide_aim_hallo
Repeat_leiji_yinlei: bullet 35320101
Repeat_level13_aside: buff selka_aside_l13_wait
Repeat_level1_aside: buff selka_aside_l1_wait
Repeat_level2_aside: buff selka_aside_l2_wait, buff selka_aside_l2_wait_ok
Repeat_level31_aside: buff 2103
Repeat_level5_aside: buff selka_aside_l5_wait
Repeat_rc_64131_repeathit: effect Role/Rc/rc_hit_003
Repeat_rc_64361_repeathit: effect Role/Rc/rc_hit_002, effect Role/Rc/rc_hit_003
Repeat_su_special_run: buff su_replace_special_run
Repeat_teacherSkill_bl_1: bullet 100022
Repeat_teacherSkill_es: bullet 100034
Repeat_tk_rebound_bullet: bullet 10050101
ShootHPBall: buff 11381, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2
SkillDisableActionLogic: buff 1304, effect Role/Hb/BMG/hb_burst_02
Stage5MpRecoverCallback: bullet 1006
Start1126: bullet 800001
Start_10001: buff 22611, buff 33221, bullet 800005
Start_10431_Self_1: buff 10431_Self_2
Start_1116_bl_start: buff 1116
Start_1119: buff 11201
Start_2101: bullet 800003
Start_2107_start: buff 2107
Start_24431_dilei: buff 24431
Start_2709: buff 51171
Start_3220: buff 32651, buff 32651_dam
Start_33201: buff 33201
Start_33551: effect Benediction/poison/benediction_poison_601a
Start_34331: buff 21501_delay
Start_35211: effect Benediction/Light/benediction_light_003
Start_51131: buff 2203
Start_51181: buff 5103, buff 51171
Start_80131: effect $effect
Start_80381: buff 80381_maxhp
Start_84021: bullet 800000
Start_85031: buff 85031
Start_85041: buff 85041
Start_MorveMpBullet: bullet 10380101
Start_HeadReplace: effect Role/Grimhold/grimhold_test_02
Start_change_weapon_color: buff morve_weapon_color_dam
Start_frog_initial: buff 1304, buff frog_hpChange, buff frog_invincible
Start_selka_excution_ok: buff 2100, buff 2107_selka
Start_selka_skill_times: buff selka_skilltimes_reset
Start_shadow_player_3453: effect Benediction/Dark/benediction_dark_001
Start_teacherSkill_es: bullet 100034
SummonStoneDrop: buff 2206, monster 901701
TeleportToAlly_Start: effect Common/HeroOut_001
TeleportToStagePos: buff 2206
Update_10001: buff 21311, bullet 800002
Update_MorveShield: buff morve_atk_behit_ratio_increase
Update_SpiderWebStrongControl: effect Monster/Grimhold/zz_elite_web_strong_control_01
Vibration: effect Common/hit_red_003
WeakBossEnd: buff 3008, buff 3010_nohitfly, buff 3021
behit11361: buff 11362, buff 2208
behit_51061: buff 51061_wudi, bullet 800004
behit_51091: buff 51091_jianshang
morve_hover_Start: buff morve_hover_imp
zz_elite_delay_bite_end: effect Monster/Grimhold/zz_elite_grab_attack_success_01
zz_elite_gen_zz_on_damage: monster 355102
)",
    R"([ActorJs_arboss2]
ToBoss3: monster $id
[ActorJs_arboss3]
[ActorJs_arbosscs]
ScanCasterAndChangeBuff: buff 2210
[ActorJs_arbosscsg]
ScanCasterAndChangeBuff: buff 2210
[ActorJs_arbossg]
[ActorJs_arbullet2]
[ActorJs_arbullet201]
BehitNewBullet: bullet $bullet_id
[ActorJs_armonster]
ScanBulletAndAction: effect Role/Arboss/arboss_hint_01
[ActorJs_bigtree]
BulletStoneRoll: bullet 3530
Fuhuo: buff 1102
[ActorJs_bl]
Bl_dashUp_behit: effect Hit/mhcr2_parry1_02
HitMonsterOrBossChangeSkill: effect Role/Bl/bl_hit_04
IfDirDownAndCreateBullet: bullet 10220101
SummonNpc_bl: buff 2209
[ActorJs_bladebullet]
CreateBullet_Portal_Feidao: buff 34681, bullet 800009
CreateBullet_flySword: buff 34681, bullet 800009, bullet $bullet_id
[ActorJs_blbullet]
[ActorJs_morve]
AddBuffBlood_morve: buff 32201
AddBuffConfine_morve: buff 35071_morve
AddBuffElec_morve: buff 10001
AddBuffFire_morve: buff 1116
AddBuffIce_morve: buff 2101
AddBuffLight_morve: buff 35021
AddBuffParalysis_morve: buff 21521
AddBuffPoison_morve: buff 1126
AddBuffSlow_morve: buff 2101, buff 2102, buff 22341
AddShield: buff 1106_morve
BehitDefenseOrCounterOrDodge: buff 2206, bullet 10380101, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2, effect Common/energy_005a
CreateBullet_morve: bullet $bullet_id
CreateBulletsAddingSize: bullet $bullet_id
CreateFireRoad: buff 3003_zudang, bullet 10380101
CreateMaiChong_morve: bullet 800002
CreateShanGuang_morve: buff 3023_11, buff 35261_end, bullet 800004
Hold_to_SkillA: buff morve_falcon, bullet 10380101
ScanTargetAndCreateBulletShoot_MustCreate: bullet $bullet_id
Skill_B_Jump: buff morve_drop_down, buff morve_skillBJump
dropEndAndCreateBullet: bullet 10380101
[ActorJs_morvebullet]
AddMotion: buff nogravity
ChangeBuffByCasterAct: buff 1204
[ActorJs_citie]
HitWall: buff skill_times, bullet 9062
ScanTargetAndCreateBullet: bullet 9062
[ActorJs_cmr91bullet]
[ActorJs_commonbullet]
CheckAddAutoSummon: buff AutoSummon
[ActorJs_darkbullet]
AddBuffByTr3463: buff 34571
CreateBullet_dark: bullet 800010
ThrowEnemyUp: buff 3012
[ActorJs_destroy_002]
FrontBehit: bullet 35700601
[ActorJs_destroy_002_morve]
FrontBehit: bullet 35700601
[ActorJs_drill]
[ActorJs_drill_boss]
[ActorJs_drill_boss_morve]
[ActorJs_drill_bossbullet]
[ActorJs_drill_bossbullet1]
[ActorJs_drillboss_morve_body]
GenerateBulletAtLaserTip: bullet 3552
HandRemove3010ByBody: buff 3010_delete
LockHpToCompleteAction: buff 1109_boss_EndOnSwitch
RenewHpLockBuff: buff 1109_boss
RenewHpLockBuffCheckHp: buff morve_drillboss_check_hp
[ActorJs_drillboss_morve1]
[ActorJs_drillboss_morve2]
CreateFlyLoopSoundBullet: bullet 3554
GenerateRock: bullet 3554
SummonDropdownBomb: bullet 3554
[ActorJs_drillboss_morve3]
BehitBlock: buff skill_times
FireHoldingMissile: buff skill_times
[ActorJs_enemy]
SummonBullets: buff $buff
[ActorJs_es]
[ActorJs_firebullet]
[ActorJs_flyball_blue]
SummonBullets: bullet 3528
[ActorJs_ha]
[ActorJs_hb]
CreateRoleAndAction: buff 2206
ScanFenshenAndSetPos: buff 2209, bullet 10290101
ScanFenshenAndSetPosBySwitch: buff 2209, bullet 10290101
SkillStart2: buff 11781_skill
XuliBullet: bullet 10290101
[ActorJs_head_knife]
[ActorJs_head_ray]
[ActorJs_hz]
Create_spchain: bullet 10140101
DragMonsterToCaster: buff nogravity_change
aD3_CreateChain: bullet 10140101
[ActorJs_hzbullet]
[ActorJs_icebullet]
CheckIceBladeGrow: effect Benediction/Ice/benediction_ice_603a
CheckIceBladeGrowStart: effect Benediction/Ice/benediction_ice_603a
EndOrGenerateIceThorn: bullet 800003
[ActorJs_selka]
ExcutionSuccess: buff selka_excution_ok_pre
SelkaCheckExcution: buff selka_offset
SelkaCreateDashBullet: bullet 10370101
SelkaCutExcution: buff skill_times5
SelkaCutHit: buff selka_cut_again
SelkaDengLongHit: buff skill_times, bullet 10370101
SelkaGP: buff 2206, buff selka_excution_ok, effect Role/Selka/selka_atk_skill3_I_02
SelkaGetShield: buff selka_shield
SelkaHitCauseExcution: buff selka_excution_ok
SelkaJumpCancel: buff 11221, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2, effect Common/buff_657, effect Common/buff_657_1, effect Common/buff_657_2
SelkaMpBlade: buff selka_mp_blade
SelkaScanBulletConvert: bullet $bullet_id
SelkaSkill1Hit: buff 11221, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2, effect Common/buff_657, effect Common/buff_657_1, effect Common/buff_657_2
SelkaUseSp: buff 2206_replace2, buff selka_sp_damAdd
[ActorJs_selkabullet]
ExcutionHit: buff selka_excution_count, bullet 10370101
SelkaComboHit: buff 11221, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2
SelkaComboMaxHit: buff skill_times, bullet 10370101
SelkaHitCauseExcution: buff selka_excution_ok
SelkaShadowHit: buff 11221, bullet 1006, effect Common/buff_657, effect Common/buff_657_1, effect Common/buff_657_2
SelkaSlashHit: buff selka_excution_ok, buff selka_slash_created
[ActorJs_jn]
ScanIceTargetAndCreateBullet_jn: bullet $bullet_id
[ActorJs_kk]
CreateSkillAirsTop1202: bullet 10250101
HitBuff2100_58091: buff 2100
HitBuff_58011: buff 2102_kk
HitBuff_58011_58221: buff 2102_kk
HitBuff_58221: buff 2102_kk
attackAirEndBullet: bullet 10250101
attackAirdashBullet: bullet 10250101
checkKeyAndBullet: bullet 10250101
[ActorJs_kkbullet]
[ActorJs_kkbulletlaser]
[ActorJs_leiji]
CreateShadowPlayer_leiji: buff 1301, buff 2206
CreateShadowPlayer_leiji_symmetry: buff 1301, buff 2206
KillSelf_Effect: effect Monster/Leiji/leiji_fenshen_01b
ScanBulletEarliestAndLink: buff leiji_shan_point_link
ScanBulletEarliestAndShan: buff leiji_shan_point_kill
ScanBulletsAndCreateBullet: bullet $bullet_id
ScanTargetAndCreateBullet: bullet $bullet_id
[ActorJs_leijibullet]
[ActorJs_lightbullet]
CreateBullet_holyLight: bullet $bullet_id
ScanAndSpeedUpBingBao: buff 22681_Beta
ScanTotemAndAddBuff: buff 1204
SummonTotem: buff delay_destroy_self_totem
[ActorJs_lotus_green]
SummonBullets: bullet 3564
[ActorJs_lotus_purple]
SummonBullets: bullet 3564
[ActorJs_ma]
[ActorJs_mabullet]
IfBuffAddBuff: buff ma_AddDam
[ActorJs_mhcr1]
[ActorJs_mi]
ChangeActionandVictimActionByGroundorAir: bullet $bullet_id
KillBulletsAndCreateBullets: bullet $bullet_id
[ActorJs_mibullet1]
MiCreate4D: buff mi_D_cd, bullet $bullet_id
[ActorJs_mst]
SummonBullets: bullet 3513
[ActorJs_mstbullet]
[ActorJs_nan]
BottomBullet: bullet $bullet_id
BottomBulletByCenter: bullet $bullet_id
SquareAim: effect Monster/Nan/nan_1r_02
SquareAttack: bullet 35660101, effect Monster/Nan/nan_1r_03
[ActorJs_nan_newbullet]
[ActorJs_nanbullet]
BottomBulletByCenterRepeat: bullet $bullet_id
[ActorJs_no]
AddMPIfTriggerCD: effect Role/No/no_dend_02
[ActorJs_ore]
[ActorJs_poisonbullet]
CreateDuYe: buff 24771, buff 33251, buff 33361, bullet 800005
PoisonDragonBulletRemain: buff delay_destroy_self
[ActorJs_puffer]
CheckTimerAndDestroySelf: effect Benediction/Poison/venom_spray_001c
PoisonDragonBulletRemain: buff delay_destroy_self
PoisonDragonBurstDudan: buff 33221, bullet 800005
[ActorJs_rc]
AddBuffIfCasterHaveBuff: buff 3006, buff rc_64361
Addbuff_gi: buff $buff
ScanBulletAndChangeActOrCreateNew: bullet $bullet_id
ScanBulletAndCreateNew_MustCreate: bullet $bullet_id
ScanBulletsAndCreateNew: bullet $bullet_id
Summon_frog: buff frog_attackspeed, buff frog_initial, bullet 10040101
Summon_gi: buff invincible_gi
[ActorJs_rc_frog]
[ActorJs_rcbullet]
Hit_UltraThunderHit_rc: buff rc_64131_repeathit
PushMonsterAndBullet: buff dodge(no_eff)
randomBulletInCameraBounds_Bat: bullet $bullet_id
randomBulletInCameraBounds_Pump: bullet $bullet_id
rodScanCreateBullet: bullet 10040101
[ActorJs_respawn_head]
[ActorJs_rg]
[ActorJs_rgbullet]
[ActorJs_rinko]
SummonBullets: bullet 3509
[ActorJs_rm]
CreateBulletIfTriggerChange: bullet $bullet_id
RandomPosCreateBullet: bullet $bullet_id
ScanTargetAndCreateBullet: bullet $bullet_id
ScanTargetWithBuffAndCreateBullets: bullet $bullet_id
attackD1Bullet: bullet $bullet_id
[ActorJs_rotate_hammer]
CreateHammerAndRotate: bullet 9065
[ActorJs_rotate_ray]
[ActorJs_sandworm_green]
[ActorJs_searchlight_D_ice]
SummonBullets: bullet 3509
[ActorJs_searchlight_ray]
[ActorJs_searchlight_ray_red]
[ActorJs_slm]
[ActorJs_st01bullet]
[ActorJs_su]
[ActorJs_subossm]
[ActorJs_teacher_blbullet]
SummonNpc_bl_teacher: buff 2209
[ActorJs_teacher_hzbullet]
Create_spchain_teacher: bullet 100014
spchainExplo: effect Role/Hzm/hz_chain_05
[ActorJs_teacher_selkabullet]
CreateRoleAndAction_selka: buff shadow_player_5051, buff tk_fenshendam
RandomTalk: buff 2108, buff selka_shield_once, buff selka_teacher_dam, buff selka_teacher_mp
[ActorJs_teacher_jnbullet]
ScanTargetAndCreateBullet_Jn: bullet $bullet_id
ScanTargetAndCreateBullet_MustCreate_Jn: bullet $bullet_id
[ActorJs_teacher_kkbullet]
transmit_kk_teacher: buff 2103, buff kk_transmit
[ActorJs_teacher_nobullet]
ScanArcherTargetAndCreateBullet: bullet 100003
[ActorJs_teacher_rcbullet]
[ActorJs_teacher_rgbullet]
AddBuff_rg: buff 1103_ot_teacher, buff rg_SkillHitAddHPR, buff rg_teacher_dam
[ActorJs_teacher_rmbullet]
AddBuff_teacher_rm: buff 1204, buff teacherSkill_time
RandomPosCreateBullet: bullet $bullet_id
[ActorJs_teacher_tkbullet]
CreateBulletAndAddBuff_Tk_Teacher: buff 1204tkbullet2, bullet 100005
SummonNpcTk: buff 2209
[ActorJs_tentacle]
ChangeAction_tentacle: buff 34351_end
[ActorJs_thunderbullet]
CreateBeHitTotem: buff 34571, buff delay_destroy_self
CreateLuoLeiFeiDao: buff 34681, bullet 800009
LightningJump: buff 10001, buff 1126, buff 2102, buff 22341, buff 33221, bullet 800003, bullet 800005, effect Benediction/Lightning/benediction_lightning_003, effect Benediction/Lightning/benediction_lightning_04a, effect Hit/benediction_lightning_hit_601
TotemLightChain: bullet 800002, effect Benediction/Lightning/benediction_lightning_04a
TotemSummonDQ: buff 21311, bullet 800002
[ActorJs_tk]
AbsorbBall: buff nogravity, buff tk_absorbBallNum
HitAddMotion: buff 2301, buff nogravity, buff tk_attackair_times
KickBall: buff tkball, bullet 10050101
ScanRollaAndAddBuff: buff 1204tkbullet, bullet 10050101
SummonTkBaby: buff 2209
TkBabyHitEvent: bullet 10050101
[ActorJs_tkbullet]
[ActorJs_totem]
CreateBeHitTotem: buff 34571, buff delay_destroy_self
TotemLightChain: buff arrange_totem_light_chain_interval, bullet 800002, effect Benediction/Lightning/benediction_lightning_04a
TotemSummonDQ: buff 21311, bullet 800002
[ActorJs_trap_electric]
[ActorJs_ukboss]
Fenshen: buff 3004, buff 3005
[ActorJs_ukboss2]
[ActorJs_ukboss2main]
[ActorJs_ukboss3]
[ActorJs_ukboss3g]
[ActorJs_ukboss3main]
[ActorJs_ukbossg1]
[ActorJs_ukbossg2]
[ActorJs_ukbossm]
RandomAddBuff: buff 3011_red, buff 3011_yellow
SummonNpc: buff 2206
[ActorJs_ukbossmain]
[ActorJs_unknown]
[ActorJs_unknown_morve]
[ActorJs_unknown_fly]
[ActorJs_vad_treasure_box_2]
ConditionFX: effect Scene/VAD_treasure_box_002, effect Scene/VAD_treasure_box_006
[ActorJs_zz_blue]
[ActorJs_zz_elite]
BoomGenZz: monster 355102
FallDownAttack: bullet 3551
FallDownAttackWarn: effect Common/area_warning_603
ProcessGrabTarget: buff zz_elite_delay_bite
RayCastAndDetermineStickTarget: bullet 3551
[ActorJs_zz_rainbow]
GenerateTipEnd: buff zz_rainbow_aim, bullet 3551
)",
};

}  // namespace zarn
