/*
 * Runs fire buffs around spirits that gather near a player and fly off on a hit, mines that grow
 * stronger with time, falling fireballs, spreading fire, and layers that change the damage of
 * certain hits. A spirit's tag is what counts it as waiting: CallSpirits fills up the missing ones
 * and SendSpirits takes the tag off when it sends them out. Other figures travel through
 * parameters, such as the wanted number of spirits on the player and the extra damage on a mine,
 * which the handlers for hits read later.
 */
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

constexpr const char* spirit = "huojingling";

List<Ptr<BulletObj>> Spirits(const Ptr<PlayerObj>& player) { return OwnBullets(player, "firebullet", spirit); }

// Each layer takes its share from one kind of hits. A passive says how much at most.
struct Resistance {
  const char *name, *hit;
  // `family` is the passive looked up on the root, and `value` the index of its upper limit within
  // that passive.
  int family, value;
};
const Resistance resistances[] = {
    {"BeHit_22271", "icebullet_max_stack_boom", 2419, 3},
    {"BeHit_24191", "firebullet_jinenghuodan", 2419, 2},
    {"BeHit_24451", "hit_boom", 2445, 3},
};

// Each spirit brings another one, up to their number.
void CallSpirits(BuffCall& c) {
  const Ptr<PlayerObj> player = AsPlayer(c.by);
  if (!player) return;
  const TriggerRef passive = Trigger(player, 2455);
  const Fp damage = passive ? passive.v(0) : Fp::One;
  const int most = (passive ? passive.n(1) : 1) * (Trigger(player, 2459) ? 2 : 1);
  const auto spirits = Spirits(player);
  const int missing = most - spirits.Count();
  // The lower bound of one lets the first spirit come from the player, and otherwise keeps
  // `spirits[i]` in range. With a goal of 4, the numbers go from 0 to 1, 2 and 4 over three calls.
  for (int i = 0; i < missing && i < std::max(spirits.Count(), 1); ++i) {
    const Fp2 from = spirits.empty() ? Center(player) : spirits[i]->PositionFp();
    Later(player, 0, "CreateHuoJingLing", {{"dam", damage}, {"pos_x", from.x}, {"pos_y", from.y}});
  }
  // SendSpirits compares with this number when the player has 2478, and holds the spirits back
  // until they are complete.
  ParamsOf(player).Set("hjlNum", most);
}

void SendSpirits(BuffCall& c) {
  if (!c.owner || !ByAttack(c.hit) || HasTag(c.target, "Stuff") || !Hurts(c.hit)) return;
  const auto spirits = Spirits(c.owner);
  if (spirits.empty()) return;
  if (Trigger(c.owner, 2478) && spirits.Count() < ParamsOf(c.owner).GetI("hjlNum")) return;
  const Fp side = MathFp::sign(c.target->PositionFp().x - c.owner->PositionFp().x);
  for (int i = 0; i < spirits.Count(); ++i) {
    // Without its tag a spirit no longer counts as waiting, so a second hit doesn't send it again
    // and CallSpirits can replace it.
    spirits[i]->TagMgr->RemoveTag(spirit);
    // They leave one after the other, the third .1 seconds after the first.
    Later(spirits[i], .05_fp * i, "ChangeAction", {{"action", "huojinglingfashe"}});
    spirits[i]->TargetMgr->SetTarget(c.target);
    spirits[i]->SetDirFp(side);
  }
  // The buff's clock goes back to nearly zero, so its time counts anew from this launch.
  c.buff->TimeEllapsed = .01_fp;
}

// A layer for each jump to somebody else.
void JumpOn(BuffCall& c) {
  if (!c.owner || !c.foe || HasTag(c.foe, "Stuff") || !Hurts(c.hit) || c.Stack() == 0) return;
  Scan scan{.range = Box(8, 8), .sort = ActorTargetSort::Random, .faction = ActorTargetFactionFilter::ally};
  // Someone behind solid ground or an air wall isn't chosen.
  scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
  const Ptr<ActorBase> next = ScanOne(c.foe, scan);
  if (!next) return;
  // If the chosen one can't be hurt, the flight ends here; no second candidate is tried.
  if (next->GetInvincipalLevel() >= 1) {
    c.actor->ActionMgr->ChangeAction("end");
    return;
  }
  ActorUtilJs::TurnToPos(c.actor, Center(next), true);
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  if (!bullet) return;
  bullet->TargetMgr->SetTarget(next);
  bullet->DamageScale = c.Str();
  bullet->ActionMgr->ChangeAction("huojinglingfashe");
  // The layer is paid at the very end, so a jump that found nobody costs nothing.
  SetStack(c.buff, c.Stack() - 1);
}

void ChargeMine(BuffCall& c) {
  if (!c.root) return;
  const TriggerRef passive = Trigger(c.root, 2443);
  const int stack = c.Stack();
  if (passive && stack < passive.n(3)) SetStack(c.buff, stack + 1);
  // Both values use the count from before the increase: with 2 layers and v(1) = .1, the extra
  // damage is .2 although the buff now holds 3. `BeHit_24431` reads that value from the mine.
  ParamsOf(c.actor).Set("exScale", passive ? passive.v(5) * stack : Fp::Zero);
  ParamsOf(c.actor).Set("exDamage", passive ? passive.v(1) * stack : Fp::Zero);
}

void RainFireballs(BuffCall& c) {
  if (!c.owner) return;
  // Both numbers are drawn even during the first second, when nothing falls, so moving the return
  // above them changes how many random numbers are used.
  const Fp x = BattleUtils::Random01() - .5_fp;
  const Fp y = BattleUtils::Random01() - .5_fp;
  if (c.buff->TimeEllapsed < Fp::One) return;
  const Fp2 offset{x * 4, y};
  // The angle lies between -120 and -60 degrees, downwards. With 2423 the way leads from the
  // offset towards a point eight units below instead: an offset of (1, .2) gives (-1, -8.2) before
  // the facing is applied.
  Fp2 way = ActorUtil::Angle2DeltaPos((BattleUtils::Random01() - .5_fp) * 60 - 90);
  if (Trigger(c.owner, 2423)) way = Fp2{0, -8} - offset;
  const Fp2 from = c.actor->PositionFp() + offset;
  ActorFuncUtils::CreateHuoDan(c.owner, from, {way.x * c.actor->DirFp(), way.y}, c.Str(), {}, 24661);
}

void SpreadFire(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 2480);
  if (!passive) return;
  const Fp reach = passive.v(1);
  const Scan around{.range = Ellipse(reach, reach), .faction = ActorTargetFactionFilter::ally};
  for (const auto& other : ScanAll(c.actor, around)) {
    // Those already burning are left alone, and a new fire gets the time left on this one, so
    // passing it on doesn't prolong it.
    if (!FindBuff(other, "1116")) AddBuff(other, {"1116", c.Left(), c.Str(), c.root});
  }
}

}  // namespace

void AddElementsFireSpirits(BuffFuncs& f) {
  for (const Resistance& row : resistances) {
    f[row.name] = [row](BuffCall& c) {
      if (!c.root || !IsHit(c.hit, row.hit)) return;
      const TriggerRef cap = Trigger(c.root, row.family);
      // Strength .1 with 4 layers would take off .4; a limit of .3 lets 70 percent of the damage
      // through. Without the passive there is no limit.
      const Fp less = c.Str() * c.Stack();
      ScaleDamage(c.hit, Fp::One - (cap ? MathFp::min(less, cap.v(row.value)) : less));
    };
  }
  f["BeHit_24431"] = [](BuffCall& c) {
    if (c.by && IsHit(c.hit, "firebullet_dilei")) ScaleDamage(c.hit, Fp::One + ParamsOf(c.by).GetFp("exDamage"));
  };
  f["BeHit_24571"] = [](BuffCall& c) {
    // The first layer adds nothing here: three layers at .1 give 1.2 times the damage, while
    // `BeHit_24731` below gives 1.3.
    if (c.root && IsHit(c.hit, "firebullet_huojinglingfashe")) ScaleDamage(c.hit, Fp::One + c.Str() * (c.Stack() - 1));
  };
  f["BeHit_24731"] = [](BuffCall& c) {
    if (c.root && IsHit(c.hit, "firebullet_dilei")) ScaleDamage(c.hit, Fp::One + c.Str() * c.Stack());
  };
  f["Reapet_24551"] = CallSpirits;
  f["Hit_24551"] = SendSpirits;
  f["Hit_24651"] = JumpOn;
  f("Delay_24431", "bullet 800001") = [](BuffCall& c) {
    if (!c.root) return;
    const Fp2 place = Center(c.root) + Fp2{c.root->DirFp() * .5_fp, 0};
    ActorFuncUtils::CreateDiLei(c.root, place, Bonus(c.root, 2443), {}, 24431);
  };
  f["Repeat_24431_charge"] = ChargeMine;
  f("Repeat_24661", "bullet 800001, bullet 800003") = RainFireballs;
  f("Repeat_24791", "bullet 800001") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 2479);
    if (!passive || !IsIn(c.root, "dropend4")) return;
    Shoot(c.root, {800001, "kill_fireboom", OnGround(c.root->PositionFp()), {}, passive.v(0)});
  };
  f("Repeat_24801", "buff 1116") = SpreadFire;
}

}  // namespace zarn
