/*
 * Calls script functions one at a time in a small battle of a hero and a foe, and puts into words
 * what changed. A line of a table goes from Check through Run to Do, which resets the battle,
 * prepares what the line asks for, and compares the actors before and after the call. Buffs,
 * bullets and monsters are made up from names and numbers found in the scripts' sources. Tables
 * and buff configs are shared by the process, so the bench swaps them in when made and clears them
 * when it goes.
 */
#pragma once

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_js_factory.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/buff_script_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_script_mgr.h"
#include "app/battle/scripts/actor_js_base.h"
#include "app/scripts/runtime/triggers.h"
#include "config/message_type.h"
#include "config/messages.h"
#include "config/table_files.h"
#include "config/xlsx/scene_stage_base.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/gfx/renderer.h"
#include "host/values/xlsx_loader.h"

namespace zarn {

// Everything that functions of scripts name in their sources.
struct NamedInSources {
  // Words that stand alone between quotes; each becomes a buff.
  std::set<std::string> texts;
  // Numbers of four to eight digits; each becomes a bullet and a monster, unless the sample has
  // it.
  std::set<int> numbers;

  NamedInSources() {
    // The quoted word is tried first, so 1102 in quotes is a text and without them a number. A
    // longer string like id:351701,x:1 isn't a word, but its number is still found. Eight digits
    // always fit into an int.
    static const std::regex literal(R"re("(\w+)"|\b(\d{4,8})\b)re");
    // The path is relative, so tests have to run from the root of the project. Without the folder
    // the iterator throws.
    for (const auto& file : std::filesystem::recursive_directory_iterator("src/app/scripts")) {
      if (file.path().extension() != ".cpp") continue;
      std::stringstream text;
      text << std::ifstream(file.path()).rdbuf();
      // Needs a variable of its own, since the matches point into it.
      const std::string source = text.str();
      for (std::sregex_iterator found(source.begin(), source.end(), literal), end; found != end; ++found) {
        if ((*found)[1].matched) texts.insert((*found)[1]);
        else numbers.insert(std::stoi((*found)[2]));
      }
    }
  }
  // Reads the sources once, at the first use, and keeps the result for all later benches of the
  // process.
  static const NamedInSources& Get() {
    static const NamedInSources all;
    return all;
  }
};

// Of the rows that the sample has itself.
inline std::set<int> IdsIn(const std::string& table) {
  // Matches only with exactly one blank behind the colon. A file that can't be opened gives an
  // empty set, not an error.
  static const std::regex id(R"re("id": (\d+))re");
  std::stringstream text;
  text << std::ifstream(table).rdbuf();
  const std::string rows = text.str();
  std::set<int> ids;
  for (std::sregex_iterator found(rows.begin(), rows.end(), id), end; found != end; ++found)
    ids.insert(std::stoi((*found)[1]));
  return ids;
}

// The sample's tables, and in them the bullets and monsters that scripts name: each looks like one of the sample.
class TablesForScripts : public Moxa::Asset::XlsxLoader {
 public:
  // Appends a made-up row for each number that the sample lacks, so that scripts can create what
  // they name. A number gets a row in both tables, as nothing in the source text tells which of
  // the two it means. Other tables, and those without bytes, pass unchanged.
  TableFile GetBytes(std::string_view name) override {
    TableFile file = XlsxLoader::GetBytes(name);
    const bool isBullet = name.starts_with("BulletConfig"), isMonster = name.starts_with("MonsterConfig");
    if (!file.bytes || !(isBullet || isMonster)) return file;
    // BulletConfigFixedPointWrap gives the type BulletConfigFixedPoint, while its known ids come
    // from BulletConfig.json, which serves both forms.
    const std::string type(name.substr(0, name.find("Wrap")));
    // Fixed point numbers have 32 bits behind the point, so 1 is written as 4294967296 there.
    const std::string one = name.find("FixedPoint") == name.npos ? "1" : std::to_string(int64_t{1} << 32);
    const std::set<int> known = IdsIn("content/Data/Xlsx/" + type.substr(0, type.find("FixedPoint")) + ".json");
    for (const int id : NamedInSources::Get().numbers) {
      // Without this an id of the sample would have two rows.
      if (known.contains(id)) continue;
      std::string row =
          R"({"id": )" + std::to_string(id) + R"(, "width": )" + one + R"(, "height": )" + one + R"(, "scale": )" + one;
      row += isBullet ? R"(, "logicRes": "SampleSpark"})"
                      : R"(, "logicRes": "SampleMonster", "monsterAttr": 1, "monsterHpRate": )" + one +
                            R"(, "moveSpeed": )" + one + R"(, "renderConf": {}})";
      *file.bytes += Record(ProtoExtension::FromJson(type, row)->SerializeAsString());
    }
    return file;
  }
};

// Runs functions of scripts by their names, and tells what each did. Every buff, bullet and monster exists that a
// source in scripts/ names.
//
//   ScriptBench bench;
//   bench.Check(R"(
//     AddHPBuffDelay num:2                          -> hero: 1102 1 s x2
//     AddBuff buff:'1126',trigger:21533 | 2153=4,2  -> hero: 1126 4 s x2 by hero
//   )");
//
// "nan.SquareAim" is a function of that class: the caller is one of it for the call.
//
// Behind a bar stands what holds before the call:
//
//   2153=4,2         a passive of the hero, with its values; a function like tr2153 runs for this one
//   hit=40, hurt=40  a hit of the hero on the foe, or the other way round, comes along
//   as fire_boom     the hit before it has this name
//   foe+1102=5,1,3   a buff on the foe, or hero, with duration, strength and layers
//   target           the hero aims at the foe
//   place=3,1        the hero remembers this place
//   skill=6,2        the hero used a skill last, which has these values
//   by foe           the foe calls, or a bullet of the hero
//   hp=.5, foe hp=.5 this share of the hit points is left
//   shield=50        the hero has such a shield, of 100; so does foe shield=50 for the foe
//   combo=9, kills=3 the hero's hits and kills in a row
//   up=.3            the hero is so high above the ground
//   age=2, ran=3     so old is the caller, and so long its first buff runs already
//
// As a number "draw" is what the battle draws next, and "draw-" a bit less.
class ScriptBench : public BattleBench {
 public:
  // Chooses where a plain name is looked up. A name with a dot is a function of a class, whatever
  // the kind.
  enum class Kind { Actor, Buff, Trigger };

  explicit ScriptBench(bool isSeen = true) : isSeen(isSeen) {
    // The key is read before the old tables are forgotten; with it the row is fetched again from
    // the new ones below.
    const std::string stage = GetMember(battle->StageCfg, "Idx").ToText();
    XlsxReader::XlsxLoaderCenter::ForgetTables();
    XlsxReader::XlsxLoaderCenter::Initialize(MakeOwn<TablesForScripts>());
    battle->StageCfg = RowToAny(Xlsx::SceneStageBase().Get(stage).Message());
    // Nothing tells buffs from other quoted words, so each word gets a config.
    for (const std::string& name : NamedInSources::Get().texts) KnowBuff(name);
    BringFighters();
  }
  // Undoes what the constructor changed for the whole process, so that later tests don't find
  // made-up rows and buffs.
  ~ScriptBench() {
    BuffConfigMgr::ClearCache();
    XlsxReader::XlsxLoaderCenter::ForgetTables();
    Moxa::Asset::XlsxLoader::Init();
  }

  // Can be called again for the same id, which then gets a fresh config. Prepare does so for each
  // buff of a line, so a line may also use a name that no source has.
  void KnowBuff(const std::string& id) {
    const Ref<BuffConfig> buff = MakeRef<BuffConfig>();
    buff->Idx = id;
    buff->MaxStack = 99;
    buff->AllowAddToInvincipal = 99;  // bullets too
    BuffConfigMgr::Instance()->m_BuffConfMap[id] = buff;  // also in place of one of the sample
  }

  // Compares a table of calls, a line each, with what they do now.
  void Check(const std::string& table, Kind kind = Kind::Actor) {
    std::string wanted, found;
    errors.clear();
    for (const std::string_view line : Split(table, "\n")) {
      if (Trim(line).empty()) continue;
      // Each line that isn't blank needs an arrow. The last one counts.
      const size_t arrow = line.rfind("->");
      const std::string call(Trim(line.substr(0, arrow)));
      // Both sides get the same call text and single blanks around the arrow, so the columns of a
      // table may be aligned freely.
      wanted += call + " -> " + std::string(Trim(line.substr(arrow + 2))) + "\n";
      found += call + " -> " + Run(call, kind) + "\n";
    }
    // One comparison for the whole table: a wrong line doesn't keep the later ones from running,
    // and all differences show together.
    EXPECT_EQ(wanted, found) << errors;
  }

  // "false; hero: 1102 1 s x2; foe: -20 HP"
  std::string Run(const std::string& line, Kind kind = Kind::Actor) {
    // From "mi.IsEnemyTargetNear threshold:1 | target" come the name mi.IsEnemyTargetNear, the
    // params threshold:1 and, for Do, the rest from the bar on. Without a bar or a blank the end
    // of the text takes its place, which leaves the rest empty.
    const size_t bar = std::min(line.find(" | "), line.size());
    const std::string call(Trim(std::string_view(line).substr(0, bar)));
    const size_t blank = std::min(call.find(' '), call.size());
    const std::string name = call.substr(0, blank), params(Trim(std::string_view(call).substr(blank)));
    return Do(line.substr(bar), [&](const Any& context) { return Call(name, params, context, kind); });
  }

  // The same for whatever else: bench.Do("2234=1,.5 | target", [&](const Any& hit) { … }).
  template <class Act> std::string Do(const std::string& given, const Act& act) {
    // Resets, prepares, looks, acts and looks again, in this order. No frame runs after act, so an
    // effect that waits for one isn't told; a test has to call Frame itself and look.
    Reset();
    // Stays empty unless the line brings a hit or another object along.
    Any context;
    // Has to come after Reset, which may have put a new hero in place of the old one.
    caller = hero;
    for (const std::string_view part : Split(given, " | ")) {
      if (!Trim(part).empty()) Prepare(std::string(Trim(part)), context);
    }
    // Taken after the preparations, so that only what the call does is told, not what was given.
    const State before = Look();
    // A copy from just before the call, from which CountDraws finds out how far the battle has
    // drawn since.
    const Detmath::FixedPoint::Random random = BattleUtils::s_random;
    std::vector<std::string> done;
    std::string failure;
    try {
      // A function without a result can't be told as false.
      if constexpr (std::is_void_v<decltype(act(context))>) act(context);
      else if (!act(context)) done.push_back("false");
    } catch (const std::exception& error) {
      // What the function did before it threw is still compared and told; the message goes into
      // errors.
      failure = error.what() + std::string("\n");
    }
    Compare(before, Look(), done);
    if (const Ptr<ActorHitResult> hit = ObjectIn<ActorHitResult>(context)) TellHit(*hit, done);
    draws = CountDraws(random);
    // Reset has taken the errors of its own frame, so these come from the preparations or the
    // call.
    if (const std::string text = failure + TakeErrors(); !text.empty()) {
      done.push_back("error");
      errors += given + ": " + text;
    }
    std::string text;
    for (const std::string& one : done) text += (text.empty() ? "" : "; ") + one;
    // The function returned true, or has no result, and changed nothing that the bench looks at.
    return text.empty() ? "nothing" : text;
  }

  // All damage is physical, and the hit begins as a normal one, so "blocked" or "missed" in a
  // result is the function's doing.
  Ref<ActorHitResult> MakeHit(const Ptr<ActorBase>& attacker, const Ptr<ActorBase>& target, Fp damage) {
    const Ref<ActorHitResult> hit = ActorHitResult::New();
    hit->Attacker = attacker;
    hit->Target = target;
    hit->BeHitType = BattleActorBehitType::NormalHit;
    hit->DamageDetail->PhsycalDamageTotal = damage;
    hit->AttackFace = attacker->DirFp();
    return hit;
  }
  // The values go in twice, as the row's list and as parameters by name: 2153=4,2 gives v0 = 4 and
  // v1 = 2.
  void AddPassive(int id, const std::vector<Fp>& values) {
    const auto row = MakeRef<PlayerBattleTriggerDetailCacheItem>();
    row->Idx = id, row->Lvl = 1;
    row->Values = List<Fp>(values);
    const Ref<PlayerTriggerNode> node = PlayerTriggerPool::Take();
    node->Init(row);
    for (size_t i = 0; i < values.size(); ++i) node->ParamSet->Set("v" + std::to_string(i), values[i]);
    hero->TriggerMgr->AddTriggerNode(node);
  }

  // Either may be replaced at the next Run or Do, so don't keep copies across calls.
  Ptr<PlayerObj> hero, foe;
  // Set anew by each Do: the hero, unless the line says otherwise.
  Ptr<ActorBase> caller;
  Ref<ActorJs_base> script;  // of the last function of a class
  const bool isSeen;   // fighters have pictures
  int draws = 0;       // of the last call
  std::string errors;  // of the last table

 private:
  // What one picture keeps of an actor. A change in anything else goes unnoticed.
  struct ActorState {
    std::string name, action, tags;
    Fp hp;
    Fp2 place;
    // Texts of Describe by the buff's id, so two buffs with the same id on one actor show as one.
    std::map<std::string, std::string> buffs;
  };
  using State = std::map<int32_t, ActorState>;  // by UniqueId

  // Also in place of those whom the last function has ended.
  void BringFighters() {
    // An actor that is still held but no longer active counts as gone.
    const auto isThere = [](const auto& one) { return one && one->ActiveState == ActorActivity::Active; };
    if (isThere(hero) && isThere(foe)) return;
    if (!isThere(hero)) {
      hero = battle->CreatePlayerSelf(103501, 0, Fp::Point05, "stand", "", nullptr, true, "");
      // Kept from the start, since functions change tags and Reset has to bring these back.
      heroTags = hero->TagMgr->m_Tags;
    }
    if (!isThere(foe)) {
      foe = battle->CreateNpc(900001, "Monster", 2, Fp::Point05);
      foeTags = foe->TagMgr->m_Tags;
      // Otherwise the foe could act on its own and blur what a function did.
      foe->StopAI(true);
    }
    if (!isSeen) HideFighters();
    Frame(2);
    TakeErrors();
  }
  // Takes only the renderers away; the game objects stay, for functions that have to work without
  // pictures.
  void HideFighters() {
    for (const auto& player : {hero, foe}) {
      for (const Ptr<Renderer>& renderer : player->gameObject()->GetComponentsInChildren<Renderer>(true)) {
        NamedObject::DestroyImmediate(renderer);
      }
    }
  }

  List<std::string> heroTags, foeTags;  // with which they came

  void Reset() {
    BringFighters();
    // The same seed each time, so the draws of a line don't depend on the lines above it.
    BattleUtils::InitBattleRandom(1);
    battle->BulletMgr->RemoveAllBullets(false);
    // A copy, since the list itself may change while actors are deactivated.
    const List<Ref<ActorBase>> actors = battle->PlayerObjMgr->ActorList;
    for (const auto& actor : actors) {
      if (actor != hero && actor != foe) actor->DeactivateOnDeadEnd();
    }
    for (const auto& player : {hero, foe}) {
      player->BuffMgr->RemoveAllQuiet();
      if (player->TriggerMgr) player->TriggerMgr->ClearTriggerList();
      player->MotionMgr->Clear();
      player->BattleModuleManager->Clear();
      player->ActionCountDown->Clear();
      player->ActorDelayActions->Reset();
      player->TargetMgr->ClearAll();
      // Forgets a place remembered by the call before.
      player->ExtParams = MakeRef<ParamSet>();
      player->TagMgr->SetTags(player == hero ? heroTags : foeTags);
      player->ChangeFaction(static_cast<int32_t>(player == hero ? ActorFaction::Player : ActorFaction::Monster));
      player->SetScale(1);
      GiveShield(player, 0, 0);
      if (player->Combo) player->Combo->SetCombo(0);
      if (player->ComboKill) player->ComboKill->ComboKillNum = 0;
      if (player->SkillMgr) player->SkillMgr->LastSkill = nullptr;
      // Comes after the buffs are gone, so that none of them counts in the maximum.
      player->Attr->SetHPToMax();
      player->ActionMgr->ChangeAction("stand");
      player->SetPositionFp({player == hero ? 0 : 2, Fp::Point05});
      player->SetDirFp(player == hero ? 1 : -1);
    }
    // Lets the changes settle before the preparations; errors from this are dropped.
    Frame();
    TakeErrors();
  }

  // Handles one part of a line. Parts work in the order written, and some need an earlier one:
  // "as" needs a hit, "ran" a buff on the caller, and "age" and "ran" go to whoever is the caller
  // by then. It runs outside the try of Do, so a missing value, which at() answers with an
  // exception, ends the test instead of being told as an error.
  void Prepare(const std::string& text, Any& context) {
    if (text.starts_with("as ")) {
      const Ref<ActionHitData> data = MakeRef<ActionHitData>();
      data->Id = text.substr(3);
      data->Victim = MakeRef<VictimData>();
      ObjectIn<ActorHitResult>(context)->HitData = data;
      return;
    }
    const size_t equals = text.find('=');
    const std::string key = text.substr(0, equals);
    std::vector<Fp> values;
    if (equals != text.npos) {
      for (const auto value : Split(std::string_view(text).substr(equals + 1), ",")) values.push_back(Number(value));
    }
    // A number is a family of passives, and its first level is added: 2153 becomes 21531.
    if (const auto family = ParseInt(key)) return AddPassive(*family * 10 + 1, values);
    if (key == "hit" || key == "hurt") {
      const bool isOwn = key == "hit";
      // hit=40 goes from hero to foe, hurt=40 from foe to hero.
      context = MakeHit(isOwn ? hero : foe, isOwn ? foe : hero, values.at(0));
      return;
    }
    const Ptr<PlayerObj> whose = key.starts_with("foe") ? foe : hero;
    // A share of the maximum: hp=.5 with 200 at most leaves 100.
    if (key == "hp" || key == "foe hp") return whose->Attr->SetHP(whose->Attr->MaxHp() * values.at(0));
    if (key == "shield" || key == "foe shield") return GiveShield(whose, values.at(0), 100);
    if (key == "combo") return hero->Combo->SetCombo(static_cast<int32_t>(values.at(0)));
    if (key == "kills") return void(hero->ComboKill->ComboKillNum = static_cast<int32_t>(values.at(0)));
    if (key == "up") return hero->SetPositionFp({hero->PositionFp().x, values.at(0)});
    if (key == "age") return void(caller->Time = values.at(0));
    if (key == "ran") return void(caller->BuffMgr->At(0)->TimeEllapsed = values.at(0));
    if (key == "target") return hero->TargetMgr->SetTarget(foe);
    if (key == "by foe") return void(caller = foe);
    if (key == "by bullet") {
      // Starts where the hero is at this moment, so "up" has to stand before it.
      caller = battle->BulletMgr->CreateBulletByParams(hero, 5001, hero->PositionFp(), {1, 0}, 1, "fly", {}, {});
      return;
    }
    if (key == "skill") return UseSkill(values);
    if (key == "place") {
      hero->ExtParams->Set("pos_x", values.at(0));
      hero->ExtParams->Set("pos_y", values.at(1));
      return;
    }
    // A context that is an object, but no hit.
    if (key == "anything") return void(context = Ptr<Object>(battle));
    if (key == "all") {  // passives that functions ask for
      for (const int number : NamedInSources::Get().numbers) {
        // Only numbers below 10000 can be families here. all=1 gives each of them six values of 1.
        if (number < 10000) AddPassive(number * 10 + 1, std::vector<Fp>(6, values.at(0)));
      }
      return;
    }
    const size_t plus = key.find('+');
    // What no key above has matched must be a buff. The assertion leaves only Prepare, so the call
    // still runs, but the test has failed.
    ASSERT_NE(plus, key.npos) << "What is " << text << "?";
    KnowBuff(key.substr(plus + 1));
    // Duration, strength and layers that aren't given are 1: foe+3006=5 lasts 5 s with strength 1
    // and one layer. The caster is the hero, also for a buff on the hero.
    values.resize(3, 1);
    whose->BuffMgr->AddBuff(key.substr(plus + 1), values[0], values[1], static_cast<int32_t>(values[2]), hero);
  }

  // Draws from the battle and then puts its state back, so that the function draws this very
  // number next. With "draw-" a test can stand 0.0001 below it and try both sides of a chance.
  static Fp Number(std::string_view text) {
    if (!text.starts_with("draw")) return Fp::Convert(text);
    const Detmath::FixedPoint::Random random = BattleUtils::s_random;
    const Fp draw = BattleUtils::Random01();
    BattleUtils::s_random = random;
    return text == "draw-" ? draw - Fp::Point0001 : draw;
  }
  static void GiveShield(const Ptr<PlayerObj>& player, Fp shield, Fp most) {
    // Set first, so that the new limit already holds when the shield comes. Reset takes both away
    // with 0 and 0.
    player->Attr->FinalAttr[EAttrType::MaxShield] = most;
    player->Attr->SetShield(shield);
  }
  // Only records the skill as the last one; nothing is cast.
  void UseSkill(const std::vector<Fp>& values) {
    const Ref<PlayerSkill> skill = MakeRef<PlayerSkill>();
    skill->Attr = SkillAttrFixedPointWrap::Create();
    skill->Attr->Value() = List<Fp>(values);
    skill->SkillActivate = SkillActivateFixedPointWrap::Create();
    hero->SkillMgr->LastSkill = skill;
  }

  // Finds the function by its name and runs it; the result becomes "false" in Do if it is false.
  bool Call(const std::string& name, const std::string& params, const Any& context, Kind kind) {
    if (const size_t dot = name.find('.'); dot != name.npos) {
      script = ActorJs_Factory::GetPool(name.substr(0, dot), "")->Create();
      // Has to be set before OnCreate and OnBorn, which run as for a script that comes with its
      // actor.
      script->Actor = caller;
      script->OnCreate();
      script->OnBorn();
      return script->EventCall(name.substr(dot + 1), params, context);
    }
    // Any answer other than 1 is told as false.
    if (kind == Kind::Actor) return caller->ScriptMgr->CallWithParams(name, params, context) == 1;
    const Ref<ParamSet> set = MakeRef<ParamSet>();
    for (const auto& [key, value] : ActorJs_base::CompileParams(params).Members()) set->Set(key, value.ToText());
    if (kind == Kind::Buff) {
      // A function of a buff needs one to run for, so a caller without any gets 1102. Do has taken
      // its first picture by then, so this buff is told as new.
      if (caller->BuffMgr->Count() == 0) caller->BuffMgr->AddBuff("1102", 5, 1, 1, hero);
      BuffScriptMgr::CallWithParams(caller->BuffMgr->At(0), name, set, context);
      // Functions of buffs are never told as false.
      return true;
    }
    // Some passive has to be there to run for, if the line gave none.
    if (hero->TriggerMgr->GetAllTriggers(true).empty()) AddPassive(11, {1, 1, 1, 1});
    const auto family = name.starts_with("tr") ? ParseInt(name.substr(2)) : std::nullopt;
    // tr2153 runs for passive 2153 if the hero has it. Otherwise, and for names of another form,
    // the first one is taken.
    const TriggerRef own = family ? Trigger(hero, *family) : TriggerRef();
    const TriggerRef node = own ? own : TriggerRef(hero->TriggerMgr->GetAllTriggers(true).front());
    // Runs for the hero, also when the line says "by foe".
    return PlayerTriggerScriptMgr::CallWithParams(hero, node, name, context);
  }

  // Others than the two fighters go by the id of their config, so two bullets of one kind have the
  // same name.
  std::string NameOf(const Ptr<ActorBase>& actor) const {
    return actor == hero ? "hero" : actor == foe ? "foe" : actor ? std::to_string(actor->BaseID()) : "nobody";
  }
  // Four digits behind the point, but no more than needed.
  static std::string Short(Fp number) {
    std::string text = number.ToString("F4");
    // 0.0500 becomes 0.05, and 40.0000 becomes "40." and then 40; the point keeps the zeros before
    // it.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text;
  }
  static std::string Short(Fp2 place) { return Short(place.x) + "," + Short(place.y); }
  std::string Describe(const Buff& buff) const {
    std::string text = buff.Idx() + " " + Short(buff.Duration()) + " s";
    // Strength 1 and one layer are left out, as a line that doesn't name them means 1.
    if (buff.Strength() != Fp::One) text += " x" + Short(buff.Strength());
    if (buff.Stack() != 1) text += " " + std::to_string(buff.Stack()) + " layers";
    if (buff.Caster()) text += " by " + NameOf(buff.Caster());
    // A function may end a buff by using up its time, and the buff still stands in the list. Its
    // duration is unchanged, so without this word the end wouldn't show.
    if (buff.TimeRemain() <= Fp::Point01 && buff.Duration() > Fp::Point01) text += " ending";
    return text;
  }
  void LookAt(const Ptr<ActorBase>& actor, State& state) const {
    // Leaves out who is inactive, so an actor that ended during the call is told as "no" with its
    // name.
    if (!actor || actor->ActiveState != ActorActivity::Active) return;
    ActorState& one = state[actor->UniqueId];
    one.name = NameOf(actor);
    one.place = actor->PositionFp();
    if (actor->Attr) one.hp = actor->Attr->HP();
    if (actor->ActionMgr) one.action = actor->ActionMgr->CurrentActionName();
    for (const std::string& tag : actor->TagMgr->m_Tags) one.tags += " " + tag;
    for (int i = 0; actor->BuffMgr && i < actor->BuffMgr->Count(); ++i) {
      const Ptr<Buff> buff = actor->BuffMgr->At(i);
      // A removed buff can still be in the list, marked as destroyed; it counts as gone.
      if (buff && !buff->Destroyed) one.buffs[buff->Idx()] = Describe(*buff);
    }
  }
  State Look() const {
    State state;
    for (const auto& actor : battle->PlayerObjMgr->ActorList) LookAt(actor, state);
    for (const auto& bullet : battle->BulletMgr->BulletList) LookAt(bullet, state);
    return state;
  }

  // Goes through the actors by UniqueId and tells those that are gone last, so the order of a line
  // doesn't depend on what the function did first.
  static void Compare(const State& before, const State& after, std::vector<std::string>& done) {
    for (const auto& [id, now] : after) {
      const auto old = before.find(id);
      // Equal to now except for the buffs, so a new actor is told with its place and buffs but not
      // with its action, tags or hit points.
      ActorState then = now;  // of a new one only its buffs are told
      then.buffs.clear();
      if (old != before.end()) then = old->second;
      else done.push_back("new " + now.name + " at " + Short(now.place));
      const auto tell = [&](const std::string& what) { done.push_back(now.name + ": " + what); };
      if (now.action != then.action) tell("does " + now.action);
      // The difference, so a loss has a minus: from 100 to 80 is -20 HP.
      if (now.hp != then.hp) tell(Short(now.hp - then.hp) + " HP");
      if (now.place != then.place) tell("at " + Short(now.place));
      if (now.tags != then.tags) tell("tags" + now.tags);
      for (const auto& [buff, text] : now.buffs) {
        const auto known = then.buffs.find(buff);
        // The texts are compared, so a buff that was renewed with the same values isn't told.
        if (known == then.buffs.end() || known->second != text) tell(text);
      }
      for (const auto& [buff, text] : then.buffs) {
        if (!now.buffs.contains(buff)) tell("no " + buff);
      }
    }
    for (const auto& [id, then] : before) {
      if (!after.contains(id)) done.push_back("no " + then.name);
    }
  }

  void TellHit(const ActorHitResult& hit, std::vector<std::string>& done) const {
    // Told for each hit that came along, even if the function left its damage alone.
    done.push_back("damage " + Short(hit.DamageTotal()));
    if (hit.BeHitType == BattleActorBehitType::Block) done.push_back("blocked");
    if (hit.BeHitType == BattleActorBehitType::NotHit) done.push_back("missed");
  }

  // Steps the old generator, its own copy, until it meets the present state. Without a draw that
  // is at once, so 0; after two draws it takes two steps.
  static int CountDraws(Detmath::FixedPoint::Random random) {
    int count = 0;
    // The limit ends the search if the states never meet, for instance after a new seed.
    for (; random.state != BattleUtils::s_random.state && count < 10000; ++count) random.NextState();
    return count;
  }
};

}  // namespace zarn
