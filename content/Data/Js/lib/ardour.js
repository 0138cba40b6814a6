// How well a hero fights: hits kindle it, wounds and idleness let it burn down. It is only seen.

const rules = () => CS.ActionPointCalculationSetting.GetAsset();

exports.Ardour = class Ardour {
  constructor({Statistics}) {
    this.points = Statistics;
    this.kindling = rules().ActionPointAddNormalAttack;
    Statistics.DeactivateActionPointCalculation();
    Statistics.ActivateActionPointCalculation();
    this.count();
  }

  count() {
    const {HitTimes, BehitTimes} = this.points;
    const news = {hits: HitTimes - this.hits, wounds: BehitTimes - this.wounds};
    Object.assign(this, {hits: HitTimes, wounds: BehitTimes});
    return news;
  }

  update(seconds) {
    const {points} = this, {hits, wounds} = this.count();
    const cost = wounds > 0 ? wounds * rules().GetActionPointCostWhenBeHitForLevel(points.ActionPointLevel) : 0;
    points.DeltaActionPoint(hits * this.kindling - cost - seconds * points.ActionPointCostPerSecond);
  }

  get level() { return this.points.ActionPointLevel; }  // 0: nothing to speak of
  get share() { return Math.min(1, this.points.LevelActionPointNormalized); }  // of the way to the next one
};
