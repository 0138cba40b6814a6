/*
 * Lets a voice comment on the hero's waiting and failures, level by level. A handler typically
 * reads the layers of its buff, looks up a line for that number through SayFor and leaves a mark
 * buff on the actor; several also teleport the player. Progress is kept in buff layers, marks and
 * actor parameters, not in variables here. Whether the voice is quiet is asked before a new line
 * starts, because Say would change the answer.
 */
#include <array>

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/map_element.h"
#include "app/scripts/buff_funcs/guests/narration.h"

namespace zarn {
namespace {

// Buffs of the hero in the levels of the guest selka. They gather layers, by time or by hits, and each of some numbers
// has its line.

void Mark(const BuffCall& c, const char* buff) { AddBuff(c.actor, {buff, 999, 1, c.actor}); }
// Adds the running buff once more under its own name, with the same length and strength.
void AddLayer(const BuffCall& c) { AddBuff(c.actor, {c.buff->Idx(), c.Dur(), c.Str(), c.actor}); }
void MoveTo(const BuffCall& c, const std::string& place) { BattleUtils::TeleportToTarget(c.player, place); }

// Tests for a missing attacker first, so callers needn't, and IsByTaggedRay relies on that too.
bool IsByRay(const BuffCall& c) { return c.attacker && c.attacker->ActorName() == "head_ray"; }
bool IsByTaggedRay(const BuffCall& c) { return IsByRay(c) && HasTag(c.attacker, "ray"); }

// ---- Who waits too long

void AddWaits(BuffFuncs& f) {
  // The stored function outlives this call, so it keeps its own copy of the lines. The mark is a
  // pointer to a string literal, which lives as long as the program.
  const auto add = [&f](const char* name, const char* mark, const LinesByLayers& lines) {
    f[name] = [mark, lines](BuffCall& c) {
      // SayFor is true as soon as a number matches, even without an aside manager, so the mark
      // tells that the moment came and not that the line was heard.
      if (SayFor(c.Stack(), lines)) Mark(c, mark);
    };
  };
  add("Repeat_level5_aside", "selka_aside_l5_wait",
      {{40, "SELKA_LEVEL5_02"}, {60, "SELKA_LEVEL5_03"}, {80, "SELKA_LEVEL5_04"}});
  add("Repeat_level13_aside", "selka_aside_l13_wait", {{20, "SELKA_LEVEL13_06"}, {35, "SELKA_LEVEL13_07"}});
  f("Repeat_level2_aside", "buff selka_aside_l2_wait, buff selka_aside_l2_wait_ok") = [](BuffCall& c) {
    const int layers = c.Stack();
    const bool speaks =
        SayFor(layers, {{8, "SELKA_LEVEL2_09"}, {18, "SELKA_LEVEL2_10"}, {28, "SELKA_LEVEL2_11"}, {37, "SELKA_LEVEL2_12"}});
    // At 35 layers no line is said, but both marks are set. At 8, 18, 28 and 37 a line comes with
    // the plain wait mark alone.
    if (layers == 35) Mark(c, "selka_aside_l2_wait_ok");
    if (speaks || layers == 35) Mark(c, "selka_aside_l2_wait");
  };
  f("Repeat_level1_aside", "buff selka_aside_l1_wait") = [](BuffCall& c) {
    constexpr const char *first = "SELKA_LEVEL1_08", *second = "SELKA_LEVEL1_09";
    ParamSet& heard = ParamsOf(c.actor);
    const int layers = c.Stack();
    // At 30 layers the first line is said, or the second if the first was heard before. At 60 it
    // is the second, unless that was heard already. Other numbers do nothing.
    if (layers != 30 && (layers != 60 || heard.GetI(second) != 0)) return;
    const char* line = layers == 60 || heard.GetI(first) != 0 ? second : first;
    Say(line);
    Mark(c, "selka_aside_l1_wait");
    // Kept with the actor under the line's own name, which is where the tests above look for it.
    ParamsOf(c.actor).Set(line, 1);
  };
}

// ---- Who is hit

bool CommentRay(const BuffCall& c, const LinesByLayers& lines) {
  // A hit that comes while the voice speaks adds no layer, so no line is lost by being counted
  // past. The result is true when a line was found for the new count.
  if (!IsByRay(c) || !Hurts(c.hit) || !IsQuiet()) return false;
  AddLayer(c);
  return SayFor(c.Stack(), lines);
}

// One of three places, but never the same twice.
void ThrowElsewhere(const BuffCall& c) {
  std::array<Fp2, 3> places;
  for (size_t i = 0; i < places.size(); ++i) {
    // The level must have monstertp1, monstertp2 and monstertp3, as each result is used at once.
    places[i] =
        BLLInstruction_GetVarUtil::GetMapElementByNameParam("monstertp" + std::to_string(i + 1), nullptr)->GetGlobalPosFp();
  }
  const Fp last = ParamsOf(c.actor).GetFp("lastPosX");
  // Places are told apart by x alone. If all three had the last x, the loop below would find
  // nothing else and never end.
  if (std::ranges::all_of(places, [&](Fp2 place) { return place.x == last; })) return;
  Fp2 place;
  // The random number must stay within 0 to 2, the indices of the array.
  do place = places[static_cast<size_t>(BattleUtils::RandomRangeInt(0, 3))];
  while (place.x == last);
  ParamsOf(c.actor).Set("lastPosX", place.x);
  c.actor->SetPositionFp(place);
  AddBuff(c.actor, {"1102_ot", 2, .3_fp, c.actor});
}

// A hit by the action "cut" finishes the actor and returns before the throw, without waiting for
// the voice to be quiet. Other hits throw it elsewhere even while the voice speaks, but then add
// no layer.
void PlayLevel6(BuffCall& c) {
  if (ActionOf(c.attacker) == "cut") {
    Say("SELKA_LEVEL6_06");
    RemoveBuff(c.actor, "1108");
    return c.actor->Attr->SetHP(0);
  }
  if (IsQuiet()) {
    AddLayer(c);
    SayFor(c.Stack(), {{2, "SELKA_LEVEL6_03"}, {6, "SELKA_LEVEL6_04"}, {11, "SELKA_LEVEL6_10"}, {21, "SELKA_LEVEL6_05"}});
  }
  ThrowElsewhere(c);
}

void PlayLevel7(BuffCall& c) {
  const std::string place = c.p.GetS("TargetPos_1");
  const bool isQuiet = IsQuiet();
  // The ray sends the player back in any case. Only the mark and the line wait for quiet.
  if (IsByRay(c)) MoveTo(c, place);
  if (IsByRay(c) && isQuiet) {
    Mark(c, "selka_aside_l7");
    SayFor(c.Stack(), {{2, "SELKA_LEVEL7_04"},
                       {3, "SELKA_LEVEL7_05"},
                       {4, "SELKA_LEVEL7_06"},
                       {5, "SELKA_LEVEL7_07"},
                       {6, "SELKA_LEVEL7_08"},
                       {7, "SELKA_LEVEL7_09"}});
  }
  // Stands outside the test for the ray, so a hit from something else can set this mark too once
  // there are 7 layers.
  if (c.Stack() >= 7) Mark(c, "selka_aside_l7_baby");
}

void PlayLevel10(BuffCall& c) {
  if (!c.player || !c.attacker) return;
  // Read before AddLayer, so the table begins with 1: a hit at one layer says the first line and
  // then makes the count grow.
  const int layers = c.Stack();
  const bool isQuiet = IsQuiet();
  // The number in the attacker's tag picks the place: trap_3 leads to TargetPos_3. The first tag
  // that fits wins.
  for (int i = 1; i <= 4; ++i) {
    if (!HasTag(c.attacker, "trap_" + std::to_string(i))) continue;
    MoveTo(c, c.p.GetS("TargetPos_" + std::to_string(i)));
    break;
  }
  const bool speaks = isQuiet && SayFor(layers, {{1, "SELKA_LEVEL10_04"},
                                                 {2, "SELKA_LEVEL10_05"},
                                                 {3, "SELKA_LEVEL10_06"},
                                                 {4, "SELKA_LEVEL10_07"},
                                                 {5, "SELKA_LEVEL10_08"},
                                                 {6, "SELKA_LEVEL10_09"},
                                                 {7, "SELKA_LEVEL10_10"},
                                                 {8, "SELKA_LEVEL10_11"}});
  if (speaks && layers == 5) AddBuff(c.actor, {"selka_aside_l10_yaogan", c.Dur(), c.Str(), c.actor});
  // A layer is added only after a line, so a hit during speech leaves the count, and the same line
  // is still due at the next hit.
  if (speaks) AddLayer(c);
  // The table has no line for 9, so the count stops growing here. The closing line is said without
  // asking for quiet.
  if (layers != 9) return;
  Say("SELKA_LEVEL10_12");
  Mark(c, "selka_aside_l10");
}

void PlayLevel14(BuffCall& c) {
  const std::string place = c.p.GetS("TargetPos");
  const bool isQuiet = IsQuiet(), isByRay = IsByTaggedRay(c);
  if (isByRay) MoveTo(c, place);
  if (isByRay && isQuiet) {
    Mark(c, "selka_aside_l14");
    const int layers = c.Stack();
    SayFor(layers, {{2, "SELKA_LEVEL14_09"},
                    {3, "SELKA_LEVEL14_10"},
                    {4, "SELKA_LEVEL14_11"},
                    {5, "SELKA_LEVEL14_12"},
                    {6, "SELKA_LEVEL14_13"}});
    if (layers == 6) Mark(c, "selka_aside_l14_baby");
  }
  // Reached by hits of other attackers and while the voice speaks, so the mark doesn't depend on a
  // line at exactly 6 layers.
  if (c.Stack() >= 6) Mark(c, "selka_aside_l14_baby");
}

// The last stand of a monster, unless the hero can't hear the voice that tells of it.
void StandFastInLevel14(BuffCall& c) {
  // Acts when the hit would leave 1.1 HP or less: with 50 HP, a hit of 48 leaves 2 and returns,
  // one of 49 leaves 1 and goes on.
  if (c.actor->Attr->HP() - c.hit->DamageTotal() > Fp::One + Fp::Point1) return;
  // CheckVoice sets this mark on a hero whose sound is off. The stand is then dropped and this
  // buff ended, so the buffs below aren't given.
  if (AsPlayer(c.attacker) && FindBuff(c.attacker, "selka_aside_l14_voice")) {
    Say("SELKA_LEVEL14_14");
    EndSoon(c.buff);
    return;
  }
  c.hit->BeHitType = BattleActorBehitType::NormalHit;
  Say("SELKA_LEVEL14_03");
  AddBuff(c.actor, {"80041_hp", 2, c.Str(), c.actor});
  AddBuff(c.actor, {"selka_aside_l14_delay", 15, 1, c.actor});
  AddBuff(c.actor, {"2209", Fp::One + Fp::Point5 + Fp::Point1, 9, c.actor});
  AddBuff(c.actor, {"3018_stopAI_always", 2, 1, c.actor});
}

// The level has a way for those who can't hear the voice.
void CheckVoice(BuffCall& c) {
  // Without an audio manager the mark stays as it was.
  const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance();
  if (!audio) return;
  // One zero among the three settings is enough. Each call sets or removes the mark afresh, so a
  // change of volume during the level is followed.
  const bool isMute =
      audio->GetVolume("MASTER_OUT") == 0 || audio->GetVolume("VOICE") == 0 || audio->GetVoiceSetting("SELKA") == 0;
  if (isMute) Mark(c, "selka_aside_l14_voice");
  else RemoveBuff(c.actor, "selka_aside_l14_voice");
}

void PlayLevel15(BuffCall& c) {
  const std::string place = c.p.GetS("TargetPosRay");
  const bool isQuiet = IsQuiet();
  if (!IsByTaggedRay(c)) return;
  MoveTo(c, place);
  // The player has been moved by now. Quiet decides only about the mark and the line.
  if (!isQuiet) return;
  Mark(c, "selka_aside_l15");
  SayFor(c.Stack(), {{2, "SELKA_LEVEL15_02"}, {3, "SELKA_LEVEL15_03"}, {4, "SELKA_LEVEL15_04"}});
}

// Unlike the ray's handler, this one doesn't ask for quiet, so its line is started even over
// another.
void FailLevel15(BuffCall& c) {
  const std::string place = c.p.GetS("TargetPosSp");
  if (!HasTag(c.attacker, "sp") || !Hurts(c.hit)) return;
  AddBuff(c.actor, {"selka_aside_l15_fail", 1, 1, c.actor});
  MoveTo(c, place);
  Mark(c, "selka_aside_l15_sp");
  SayFor(c.Stack(), {{2, "SELKA_LEVEL15_07"},
                     {3, "SELKA_LEVEL15_08"},
                     {4, "SELKA_LEVEL15_09"},
                     {5, "SELKA_LEVEL15_10"},
                     {6, "SELKA_LEVEL15_11"}});
}

}  // namespace

void AddGuestsStories(BuffFuncs& f) {
  AddWaits(f);
  f["Hit_level1_aside"] = [](BuffCall& c) {
    if (!IsIn(c.actor, "sp3")) return;
    Say("SELKA_LEVEL1_03");
    // Removes itself, so that the line isn't repeated at the next hit.
    RemoveBuff(c.actor, c.buff->Idx());
  };
  f["Behit_level2_aside"] = [](BuffCall& c) {
    CommentRay(c, {{2, "SELKA_LEVEL2_02"},
                   {3, "SELKA_LEVEL2_03"},
                   {4, "SELKA_LEVEL2_04"},
                   {5, "SELKA_LEVEL2_05"},
                   {6, "SELKA_LEVEL2_06"}});
  };
  f["Behit_level6_aside"] = PlayLevel6;
  f("Behit_level7_aside", "buff selka_aside_l7, buff selka_aside_l7_baby") = PlayLevel7;
  f["Behit_level8_aside"] = [](BuffCall& c) {
    const bool speaks = CommentRay(c, {{2, "SELKA_LEVEL8_04"}, {4, "SELKA_LEVEL8_06"}, {6, "SELKA_LEVEL8_08"}});
    // CommentRay was true, so the line for 6 layers has just been started and nothing is left in
    // the table.
    if (speaks && c.Stack() == 6) EndSoon(c.buff, .1_fp);
  };
  f("Behit_level10_aside", "buff selka_aside_l10") = PlayLevel10;
  f["Behit_level13_aside"] = [](BuffCall& c) {
    if (IsByRay(c)) MoveTo(c, c.p.GetS("TargetPos"));
  };
  f["Delay_level14_aside"] = [](BuffCall& c) {
    Say("SELKA_LEVEL14_05");
    RemoveBuff(c.actor, c.buff->Idx());
  };
  f["Repeat_level14_aside"] = CheckVoice;
  f("Behit_level14_aside", "buff selka_aside_l14, buff selka_aside_l14_baby") = PlayLevel14;
  f("Behit_80041_selka", "buff 3018_stopAI_always, buff 80041_hp, buff selka_aside_l14_delay") = StandFastInLevel14;
  f["Start_selka_aside_l14_kill"] = [](BuffCall& c) {
    SayFor(c.Stack(), {{2, "SELKA_LEVEL14_16"}, {4, "SELKA_LEVEL14_07"}});
  };
  f("Behit_level15_aside", "buff selka_aside_l15") = PlayLevel15;
  f("Behit_level15_aside_sp", "buff selka_aside_l15_fail, buff selka_aside_l15_sp") = FailLevel15;
  // The helper in AddWaits registers these two by name alone, so the buffs they add are named
  // here.
  f.Spawn("Repeat_level13_aside", "buff selka_aside_l13_wait");
  f.Spawn("Repeat_level5_aside", "buff selka_aside_l5_wait");
}

}  // namespace zarn
