/*
 * Handles two groups of dark buffs: monsters summoned as shadows for the caster's side, whose
 * bullets raise spikes, and chained actors that share the damage one of them takes. Spike bullets
 * leave their place and a fired mark in the actor's parameters, so that the create, repeat and end
 * handlers agree on a single spike. The chain is a ShadowChain object kept in the parameters of
 * the buff's root, with a link back from each member under `SCOwner`. Start and end of buff 34571
 * keep both in step, and the handler for hits walks the chain. Names of the chain's own hits are
 * filtered there to stop it from feeding itself.
 */
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_ai.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "config/xlsx_fixed_point/monster_config.h"

namespace zarn {
namespace {

// ---- A monster's shadow fights on the other side

void CallShadow(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  // A carrier without an entry in the monster table can't be summoned again, and the lookup is
  // told to stay silent about that.
  if (!caster || !XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(c.actor->BaseID(), XlsxReader::ErrType::Silent))
    return;
  // Passive 3452 lengthens the stay, so a bonus of 1 gives 2.5 seconds. Both shadow buffs below
  // use the same duration.
  const Fp dur = 1.5_fp + Bonus(caster, 3452), strength = c.Str();
  BattleUtilsJs::SummonMonsterParams monster;
  monster.id = c.actor->BaseID();
  monster.isLocal = monster.useSummonerAttr = true;
  monster.dir = static_cast<int32_t>(c.actor->DirFp());
  monster.group = 9;
  monster.bornAct = "stand";
  const Ptr<PlayerObj> shadow = BattleUtilsJs::SummonMonster(c.actor, monster);
  if (!shadow) return;
  shadow->InitMonsterInput();
  AddBuff(shadow, {"shadow_monster", dur, strength, caster});
  AddBuff(shadow, {"2207", dur, 1, caster});
  AddBuff(shadow, {"3027", Fp::Point5, -1, shadow});
  RemoveBuff(shadow, "3001", "3001_little", "3001_strong");
  // The summoned monster has its own AI stopped; it acts through its buffs from here on.
  if (shadow->AI) shadow->AI->StopAI();
  AddTag(shadow, "NoComboKill");
  AddTag(shadow, "NoItemDrop");
  // It was summoned from the carrier, so this is the step that puts it on the caster's side.
  shadow->ChangeFaction(caster->Faction);
  if (shadow->Renderer() && c.actor->ActorModel)
    shadow->Renderer()->SetSortingOrder(c.actor->ActorModel->OriginalRenderLayer, -10);
  shadow->ActionMgr->SkipActionLogics = ActionMgrSkipLogicModule::Effect;
}

// A spike as high as the carrier
void Spike(const BuffCall& c, Fp2 place) {
  // The height decides the scale: 1 up to a height of 3, then height / 1.6, so 3.2 gives 2, and
  // 2.5 from 4 upwards.
  const Fp height = c.actor->SceneCollideSize.y;
  ActorFuncUtils::CreateChuanCi(AsPlayer(c.by), place, c.Str(), height > 3 ? MathFp::min(height / 1.6_fp, 2.5_fp) : 1);
}

// Empty when no place was stored or the value is of another kind. The callers differ in what they
// do then: one takes the origin, one the actor's own center, and one raises no spike.
std::optional<Fp2> MarkedPlace(const BuffCall& c) {
  const Any place = ParamsOf(c.actor).Get("pos");
  return place.GetKind() == Any::Kind::Fp2 ? std::optional(place.ToFp2()) : std::nullopt;
}

void AddShadowMonsters(BuffFuncs& f) {
  f("Delay_CreateShadow", "buff 2207") = CallShadow;
  f["End_CreateShadow"] = [](BuffCall& c) {
    // This asks for health below 1 when the buff ends, so with 3441 a carrier that was beaten
    // meanwhile leaves one more shadow.
    if (Trigger(AsPlayer(c.by), 3441) && c.actor->Attr->HP() < Fp::One) CallShadow(c);
  };
  f["Scan_Shadow"] = [](BuffCall& c) {
    const Ptr<ActorBase> enemy = ScanOne(c.root, {Ellipse(9, 9), ActorTargetSort::Random});
    // The place is fixed now and used when `End_Shadow` moves the actor there, so an enemy that
    // walks on isn't followed. Without an enemy the actor's own place is stored.
    ParamsOf(c.actor).Set("pos", (enemy ? enemy : c.actor)->PositionFp());
  };
  f["End_Shadow"] = [](BuffCall& c) { c.actor->SetPositionFp(MarkedPlace(c).value_or(Fp2{})); };
  f("CreateBullet_shadow_monster", "buff 3010, bullet 800010") = [](BuffCall& c) {
    const Ptr<PlayerObj> caster = AsPlayer(c.by);
    if (!caster) return;
    const Fp2 place = Center(c.actor);
    ParamsOf(c.actor).Set("pos", place);
    // Without 3452 the spike comes at once. With it, the place is kept, and the spike waits for
    // the repeat handler or, failing that, for the end of the bullet.
    if (!Trigger(caster, 3452)) Spike(c, place);
  };
  f("EndBullet_shadow_monster", "buff 3010, bullet 800010") = [](BuffCall& c) {
    const std::optional<Fp2> place = MarkedPlace(c);
    if (Trigger(AsPlayer(c.by), 3452) && ParamsOf(c.actor).GetI("fired") != 1 && place) Spike(c, *place);
  };
  f("RepeatBullet_shadow_monster", "buff 3010, bullet 800010") = [](BuffCall& c) {
    const Ptr<PlayerObj> caster = AsPlayer(c.by);
    if (!Trigger(caster, 3452) || ScanAll(caster, {Box(3, 3)}).empty()) return;
    Spike(c, MarkedPlace(c).value_or(Center(c.actor)));
    // The buff is ended and the mark set after the spike, which keeps `EndBullet_shadow_monster`
    // from raising a second one.
    EndSoon(c.buff);
    ParamsOf(c.actor).Set("fired", 1);
  };
}

// ---- Who is chained shares the damage

constexpr const char* link = "Benediction/Dark/benediction_chain_001a";
constexpr const char* strongLink = "Benediction/Dark/benediction_chain_001c";

void ShowLink(const BuffCall& c, const Ptr<ActorBase>& to, bool isStrong) {
  // A tenth of a second must pass per linked actor before effects and sound are started again, so
  // a burst of hits doesn't pile them up.
  if (to->ActionCountDown->GetCountDown("dark_chain_cd") > Fp::Zero) return;
  const Fp2 from = Center(c.actor);
  const auto center = ActorBindPos::Center;
  // A strong link is drawn in addition to the normal chain, which follows in both cases.
  if (isStrong) {
    const Ptr<VFXEffectHub> effect = SceneEffect(strongLink, from);
    if (effect) ActorFuncUtils::BindVFXLink(effect, c.actor, center, {}, to, center, {}, 5, true);
  }
  const Ptr<VFXEffectHub> chain = SceneEffect(link, from);
  if (chain) ActorFuncUtils::BindVFXLink_ChainStyle(chain, c.actor, center, {}, to, center, {});
  to->ActionCountDown->SetCountDown("dark_chain_cd", Fp::Point1);
  to->PlayAudio(isStrong ? "sfx_benediction_vfx_chain_001c" : "sfx_benediction_vfx_chain_001a");
}

void LengthenChain(const BuffCall& c) {
  const TriggerRef longer = Trigger(c.root, 3460);
  if (!longer || longer->CDRemain > Fp::Zero) return;
  if (ChanceOrEqual(longer.v(1))) {
    const Fp reach = c.own ? c.own->GetFp("Range") : Fp::Zero;
    Scan scan{Ellipse(reach, reach), ActorTargetSort::Farest, ActorTargetFactionFilter::ally};
    // Actors that already carry 34571 are left out by this filter, so the chain grows by somebody
    // new.
    scan.filter.InvincipalMax = 10;
    scan.filter.NoBuff = "34571";
    if (const Ptr<ActorBase> farthest = ScanOne(c.actor, scan)) ActorFuncUtils::ApplyShadowChain(c.root, farthest);
  }
  // The pause is set whether or not the chance came true, so a failed try also has to wait a
  // quarter of a second.
  longer->SetCD(0, .25_fp);
}

void ShareDamage(BuffCall& c) {
  if (!c.hit || !c.hit->HitData || c.hit->DamageTotal() < 10) return;
  // The chain's own hits are among these names. Without this check a shared hit would be shared
  // again by its receiver, back and forth along the chain.
  if (IsHit(c.hit, "dark_chain_hit", "dark_chain_hit_strong", "dark_chain_hit_explode", "morve_arrowwound",
            "morve_arrowwound1", "morve_ripper1"))
    return;
  const Ptr<ShadowChain> chain = ShadowChain::Of(c.root);
  if (!chain || chain->Actors.empty()) return;
  const TriggerRef pair = Trigger(c.root, 3468), light = Trigger(c.root, 3560);
  const Fp damage = c.hit->DamageTotal(), reach = c.own ? c.own->GetFp("Range", 6) : Fp(6),
           blinding = light ? light.v(0) : Fp::Zero;
  const bool isPair = pair && chain->Actors.Count() == 2;
  // With exactly two in the chain, 3468 adds its share: .3 plus .2 makes .5, so a hit of 100
  // passes on 50.
  const Fp share = c.Str() + (isPair ? pair.v(4) : Fp::Zero);
  const char* hit = Trigger(c.root, 3465) ? "dark_chain_hit_strong" : "dark_chain_hit";
  const Fp2 from = Center(c.actor);
  const Ptr<ActorBase> attacker = c.attacker;
  std::erase_if(chain->Actors, [](const Held<ActorBase>& actor) { return !actor; });
  const List<Held<ActorBase>> chained = chain->Actors;  // hits change it
  for (int i = chained.Count() - 1; i >= 0; --i) {
    const Ptr<ActorBase> other = chained[i];
    // A member out of reach is skipped for this hit but stays in the chain.
    if (!other || MathFp::distance(from, Center(other)) > reach) continue;
    if (other != c.actor) BattleUtils::ForceHit(attacker, other, hit, 800010, "dark_chain", damage * share, "");
    // This one also goes to the actor that was hit, unlike the shared damage and the link.
    if (light) AddBuff(other, {"35021", blinding, 1, c.root});
    if (other != c.actor) ShowLink(c, other, isPair);
  }
  LengthenChain(c);
}

void Leave(const Ptr<ShadowChain>& chain, const Ptr<ActorBase>& actor) {
  if (chain) std::erase_if(chain->Actors, [&](const Held<ActorBase>& one) { return one.Get() == actor; });
}

void AddChained(BuffFuncs& f) {
  f("BeHit_34571", "buff 34571, buff 35021") = ShareDamage;
  // Keeps an actor in one chain at a time. It leaves the chain of a former owner that is still
  // active, then joins the root's chain, which is created on first use, and isn't entered twice
  // when the buff starts again. `SCOwner` is set last, because the former owner is read from it
  // above.
  f["Start_34571"] = [](BuffCall& c) {
    const Ptr<ActorBase> before = c.actor->TargetMgr->GetTarget("SCOwner");
    if (before && before->ActiveState == ActorActivity::Active && before != c.root) Leave(ShadowChain::Of(before), c.actor);
    Ref<ShadowChain> chain(ShadowChain::Of(c.root));
    if (!chain) ParamsOf(c.root).SetObj(ShadowChain::Key, chain = MakeRef<ShadowChain>());
    const auto isCarrier = [&](const Held<ActorBase>& one) { return one.Get() == c.actor; };
    if (std::ranges::none_of(chain->Actors, isCarrier)) chain->Actors.push_back(c.actor);
    c.actor->TargetMgr->SetTargetWithKey("SCOwner", c.root);
  };
  f["End_34571"] = [](BuffCall& c) {
    c.actor->TargetMgr->SetTargetWithKey("SCOwner", nullptr);
    const Ptr<ShadowChain> chain = ShadowChain::Of(c.root);
    // Leaving comes before the copy below, so an actor that died isn't among those who receive the
    // explosion.
    Leave(chain, c.actor);
    const TriggerRef blast = Trigger(c.root, 3461);
    if (!chain || !blast || !c.actor->Attr->IsHPZero()) return;
    const Fp strength = blast.v(0), dur = blast.v(1);
    // A copy is walked, so the loop isn't disturbed if an added buff changes the chain.
    const List<Held<ActorBase>> rest = chain->Actors;
    for (const Ptr<ActorBase> other : rest) {
      if (other && !other->Attr->IsHPZero()) AddBuff(other, {"34571_explode", dur, strength, c.root});
    }
  };
  f["End_34571_Explode"] = [](BuffCall& c) {
    if (c.actor->Attr->IsHPZero()) return;
    // The buff's strength is the damage. This hit name is on the list ShareDamage ignores, so the
    // explosion isn't shared on.
    BattleUtils::ForceHit(c.root, c.actor, "dark_chain_hit_explode", 800010, "dark_chain", c.Str(), "");
  };
}

}  // namespace

void AddElementsDarkChains(BuffFuncs& f) {
  AddShadowMonsters(f);
  AddChained(f);
  f("Start_34331", "buff 21501_delay") = [](BuffCall& c) {
    const Ptr<PlayerObj> caster = AsPlayer(c.by);
    if (Trigger(caster, 2150)) AddBuff(c.player, {"21501_delay", Fp::Point5, 1, caster});
  };
  f("End_34351", "bullet 800002, bullet 800010") = [](BuffCall& c) {
    // The place is taken before the actor is told to end, and both follow-ups use it.
    const Fp2 place = Center(c.actor);
    c.actor->OnActionChangeToDestroy();
    if (const TriggerRef pulse = Trigger(c.root, 2159)) {
      ActorFuncUtils::CreateMaiChong(c.root, place, pulse.v(0) * 1.2_fp, c.player, 0, 1);
    }
    if (const TriggerRef burst = Trigger(c.root, 3445)) Shoot(c.root, {800010, "Heidong_boom", place, {}, burst.v(0)});
  };
  f["Start_34681"] = [](BuffCall& c) {
    // Applies to bullets that have a caster. The end handler tests the same two things before it
    // takes the tag away and destroys the bullet.
    if (c.actor->Caster() && c.actor->AsBullet()) AddTag(c.actor, "FeiDao");
  };
  f["End_34681"] = [](BuffCall& c) {
    if (!c.actor->Caster() || !c.actor->AsBullet()) return;
    c.actor->TagMgr->RemoveTag("FeiDao");
    c.actor->OnActionChangeToDestroy();
  };
}

}  // namespace zarn
