/*
 * Gives the buff tests an actor with real attribute, position, buff and log managers, and a
 * fixture that feeds it buffs written as loose JSON. A test configures buffs first, then adds them
 * to an actor, then runs frames, and reads the outcome from the summed attributes, the hit points
 * or the recorded losses. Configs and tags are shared beyond one test, so the fixture clears both
 * caches when it ends, and random numbers stay off in between.
 */
#pragma once

#include <gtest/gtest.h>

#include <regex>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/buff_script_mgr.h"
#include "app/battle/buff/buff_tags.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/data_reader.h"

namespace zarn {

// Somebody with 1000 hit points who takes every damage.
template <class Base> class Dummy : public Base {
 public:
  Dummy() {
    this->Attr = MakeOwn<ActorAttrMgr>(this);
    this->ActorPosition = MakeOwn<zarn::ActorPosition>(this);
    this->BuffMgr = MakeOwn<zarn::BuffMgr>(this);
    this->Logger = MakeOwn<ActorLog>();
    SetMaxHp(1000);
    // Comes after SetMaxHp, whose forced refresh brings the maximum up to date first.
    this->Attr->SetHPToMax();
  }
  void SetMaxHp(Fp hp) {
    this->Attr->OriAttr[EAttrType::MaxHp] = hp;
    this->BuffMgr->RefreshBuffAttrForce();
  }

  Fp DealDamage(ActorHpLoss loss) override {
    losses.push_back(loss);
    const Fp before = this->Attr->HP();
    this->Attr->ChangeHPBy(loss.HPDelta);
    // The measured change is returned, not the requested HPDelta; a loss is negative.
    return this->Attr->HP() - before;
  }
  void OnHPZero(bool, bool, Ptr<ActorBase> by) override {
    killer = by;
    this->BuffMgr->OnHPZero();
    if (onDeath) onDeath();
  }
  Fp GetArmorType() override { return armor; }
  int32_t GetInvincipalLevel() override { return invincipal; }
  void BuffChangedPostRefresh() override { ++changes; }
  Fp DeadlyDamage() const { return -this->Attr->HP(); }

  Fp armor;
  int32_t invincipal = 0;
  int changes = 0;
  List<ActorHpLoss> losses;
  Ptr<ActorBase> killer;
  std::function<void()> onDeath;
};
using Fighter = Dummy<ActorBase>;
using Hero = Dummy<PlayerObj>;

class BuffTest : public testing::Test {
 protected:
  BuffTest() {
    BattleUtils::USE_RANDOM = false;
    // The order fixes the bits that tests count on: fire is 1, ice 2, poison 4, grab 8.
    BuffTagAsset::SetTagGroup({"fire", "ice", "poison", "grab"});
    BuffMgr::CreateBuffPool();
  }
  ~BuffTest() override {
    BattleUtils::USE_RANDOM = true;
    BuffConfigMgr::ClearCache();
    BuffTagAsset::ClearCache();
  }

  // Buffs as they are authored, in a list; words need no quotes.
  void Configure(const std::string& buffs) {
    // Quotes a bare word between a delimiter and a comma or closing bracket, so {Idx: burn}
    // becomes {Idx: 'burn'}. Keys are followed by a colon and stay as they are, as does any word
    // that begins with true or false.
    static const std::regex word(R"(([:\[,]\s*)(?!true|false)([A-Za-z_]\w*)(?=\s*[,}\]]))");
    DataReader reader("buffs");
    BuffConfigAsset asset;
    const std::string text = std::regex_replace("{BuffList: [" + buffs + "]}", word, "$1'$2'");
    reader.Fill(asset, Json::Parse(text, Json::Mode::Lenient));
    reader.ThrowProblems();
    BuffConfigMgr::Instance()->TakeConfigs(asset);
  }

  // One effect as it is authored. Parameters are "key=value" with blanks in between.
  static std::string Effect(const std::string& type, const std::string& value = "0", const std::string& params = {},
                            const std::string& more = {}) {
    // "Delay=0,0,1" becomes one entry with the value '0,0,1', because only blanks part the pairs.
    // The commas left at the ends rely on the lenient parsing in Configure.
    static const std::regex pair(R"((\S+)=(\S*) ?)");
    return "{Type: " + type + ", ValueConstFp: " + value + ", ParamSet: {ParamList: [" +
           std::regex_replace(params, pair, "{Key: '$1', Value: '$2'},") + "]}" + more + "},";
  }
  void ConfigureEffects(const std::string& idx, const std::string& effects, const std::string& more = {}) {
    Configure("{Idx: '" + idx + "', LogicArray: [" + effects + "]" + more + "}");
  }

  static Ptr<Buff> Add(ActorBase& actor, const std::string& idx, Fp duration = 5, Fp strength = 1, int32_t stack = 1,
                       Ptr<ActorBase> caster = {}) {
    return actor.BuffMgr->AddBuff(idx, duration, strength, stack, caster);
  }
  static void Run(ActorBase& actor, Fp seconds, int frames = 1) {
    // The seconds are those of each frame, so Run(actor, 3, 2) lets six pass.
    DeltaTimeAndScale time;
    time.SetRealTimeAndScale(seconds, Fp::One);
    for (int i = 0; i < frames; ++i) actor.BuffMgr->Update(time);
  }
};

}  // namespace zarn
