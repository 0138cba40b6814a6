/*
 * Links the totems of a player into a chain and sends lightning along it, in two steps. PairTotems
 * finds a partner for each totem, keeps it on the totem under partnerKey and grants the buff
 * "totem_light_chain". Discharge works on one totem: it fetches the kept partner, draws the bolts
 * between the two and shoots a bullet that carries the damage. Pairing therefore has to come
 * first, as Discharge returns without a kept partner.
 */
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/random.h"
#include "engine/gfx/line_renderer.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// The totems of a hero stand in a chain: lightning leaps from each to the next one on its right.

constexpr const char* partnerKey = "totem_light_chain_target";

// There is no lower bound on x because PairTotems sorts by x first, so a later totem is never
// further left. A distance of exactly 8 to the right is in reach, a height difference of exactly 4
// is not.
bool IsInReach(Fp2 from, Fp2 to) { return to.x <= from.x + 8 && MathFp::abs(to.y - from.y) < 4; }

void PairTotems(BuffCall& c) {
  List<Ptr<BulletObj>> totems = OwnBullets(c.player, "", "totem");
  std::ranges::stable_sort(totems, {}, [](const Ptr<BulletObj>& totem) { return totem->PositionFp().x; });
  for (auto totem = totems.begin(); totem != totems.end(); ++totem) {
    const Fp2 place = (*totem)->PositionFp();
    // The search starts behind the totem itself and takes the first match, which is the nearest in
    // x. For totems at (0,0), (5,6) and (7,1) the first pairs with the third, since the second is
    // 6 higher; the second finds nobody.
    const auto partner =
        std::find_if(totem + 1, totems.end(), [&](const auto& other) { return IsInReach(place, other->PositionFp()); });
    if (partner == totems.end()) continue;
    AddBuff(*totem, {"totem_light_chain", Fp::One - Fp::Point1});
    Keep(*totem, partnerKey, *partner);
  }
}

struct Bolts {
  std::vector<Fp> heights;  // shares of a totem's
  Fp offset;

  // Only the share grows with the totem: at scale 2 a share of .5 gives 2.2, plus the fixed
  // offset. Each end uses its own totem's scale, so bolts between unequal totems slant.
  Fp On(const Ptr<ActorBase>& totem, Fp share) const { return totem->Scale() * 2.2_fp * share + offset; }
};

// Each line shows another part of its texture.
void DrawBolt(const std::string& effect, Fp2 from, Fp2 to) {
  const Ptr<VFXEffectHub> bolt = SceneEffect(effect, from);
  if (!bolt) return;
  const Vector2 start = PvpDefine::GetVec2Safe(from), end = PvpDefine::GetVec2Safe(to);
  for (const Ptr<LineRenderer>& line : bolt->GetComponentsInChildren<LineRenderer>()) {
    // The first two numbers are the texture's tiling and the last two its offset. Only the
    // horizontal offset is changed; without a material the tiling falls back to 1.
    Vector4 part = line->sharedMaterial() ? line->sharedMaterial()->GetVector("_MainTex_ST") : Vector4{1, 1, 0, 0};
    part.z = std::uniform_real_distribution<float>(0, 1)(engineRandom);
    line->Properties().SetVector("_MainTex_ST", part);
    // Points are relative to the effect, which already sits at the start, hence zero and the
    // difference.
    line->SetPositions({{}, {end.x - start.x, end.y - start.y, 0}});
  }
  bolt->ChangeLifeTime(0.2f);
}

void Discharge(BuffCall& c) {
  const TriggerRef chain = Trigger(c.owner, 2178), surge = Trigger(c.owner, 2120);
  if (!chain) return;
  // The second passive raises the first: .4 with a surge of .5 gives .4 * 1.5 = .6.
  const Fp damage = chain.v(0) * (surge ? Fp::One + surge.v(0) : Fp::One);
  const Ptr<ActorBase> partner = Kept(c.actor, partnerKey);
  // The partner was kept at pairing time and may have ended since, so its state is checked before
  // anything is drawn or shot.
  if (!c.actor->AsBullet() || !partner || partner->ActiveState != ActorActivity::Active) return;

  const Bolts three{{.25_fp, .5_fp, Fp::One - .25_fp}, 0};
  const Bolts four{{.2_fp, .4_fp, .4_fp + .2_fp, Fp::One - .2_fp}, .05_fp};
  const Bolts& bolts = Trigger(c.owner, 2174) ? four : three;
  for (const Fp share : bolts.heights) {
    DrawBolt(surge ? "Benediction/Lightning/benediction_ligthning_602c" : "Benediction/Lightning/benediction_ligthning_602b",
             At(c.actor, ActorBindPos::Origin) + Fp2{0, bolts.On(c.actor, share)},
             At(partner, ActorBindPos::Origin) + Fp2{0, bolts.On(partner, share)});
  }

  const Fp2 from = Center(c.actor), way = Center(partner) - from;
  const Ptr<BulletObj> spark = Shoot(c.owner, {800002, "totem_light_chain", from, MathFp::normalizesafe(way, {}), damage});
  if (!spark) return;
  spark->SetScale(c.actor->Scale());
  // The full way is covered in a fixed .2, so the spark reaches the partner's centre in the same
  // time however far apart the totems stand.
  StartMotion(spark, {AddMotionType::Linear, way, .2_fp});
}

}  // namespace

void AddElementsTotemChain(BuffFuncs& f) {
  f["ArrangeTotemLightChain"] = PairTotems;
  f("GenerateTotemLightChain", "bullet 800002, effect Benediction/Lightning/benediction_lightning_04a") = Discharge;
}

}  // namespace zarn
