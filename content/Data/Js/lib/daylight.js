// How much one sees where no lamp is. It gets dark and bright slowly, also once the battle is over.

const usual = [0.52, 0.7, 0.72], day = [1.6, 1.5, 1.25], night = [0.16, 0.22, 0.3];
const hours = [usual, [0.45, 0.58, 0.87], [0.71, 0.58, 0.83]];  // from dusk past midnight to where the last lamp waits
const dread = [0.2, 0.27, 0.36];  // what is left of the usual light for whoever has no nerves left
const figures = [1.73, 1.4, 1.39];  // they stand out from what lies behind them
const frame = 1000 / 60, step = 0.03;  // of the way
const sky = ['Sky', 'SkyLeft', 'SkyRight'];  // pictures that no lamp reaches

const mix = (one, other, share) => one.map((value, index) => value + (other[index] - value) * share);

exports.Daylight = class Daylight {
  now = [...usual];
  colors = {RoleClearColors: new CS.ClearColors(), SceneClearColors: new CS.ClearColors()};
  fear = 0;  // up to 1
  hour = 0;  // of the night, also up to 1

  get calmLight() {
    const late = this.hour * (hours.length - 1), last = Math.min(Math.floor(late), hours.length - 2);
    return mix(hours[last], hours[last + 1], late - last);
  }
  get goal() { return this.light ?? mix(this.calmLight, dread, this.fear); }

  rise() { this.turn(day); }
  fall() { this.turn(night); }
  calm() { this.light = undefined; }
  follow(hour, fear) {
    Object.assign(this, {hour, fear});
    if (hour > 0 || fear > 0) this.begin();
  }

  turn(light) {
    this.light = light;
    this.begin();
  }

  begin() { this.timer ??= setInterval(() => this.update(), frame); }

  // Rooms that wake bring their own light with them, so it goes on while that is another.
  update() {
    this.now = mix(this.now, this.goal, step);
    const {RoleClearColors, SceneClearColors} = this.colors, {Highlight, LightInfo} = CS.ZarnRenderContext.Current.RoleClearColors;
    SceneClearColors.Ambient = new CS.Color(...this.now, 1);
    Object.assign(RoleClearColors, {Ambient: new CS.Color(...this.now.map((value, index) => value * figures[index]), 1), Highlight, LightInfo});  // the moon stays
    this.shine();
    this.tint();
    if (!this.light && this.hour === 0 && this.fear === 0 && Math.abs(this.now[0] - usual[0]) < 0.005) this.stop();
  }

  shine() { if (this.timer) Object.assign(CS.ZarnRenderContext.Current, this.colors); }

  // What lies behind all rooms, as long as there are some
  tint() {
    const backdrop = CS.BattleBase.Cur?.WorldMgr?.OutroomFills?.transform, [r, g, b] = this.now.map((value, index) => value / usual[index]);
    for (const picture of backdrop ? sky.map(name => backdrop.Find(name).GetComponent(CS.SpriteRenderer)) : []) {
      this.usualSky ??= picture.color;
      picture.color = new CS.Color(this.usualSky.r * r, this.usualSky.g * g, this.usualSky.b * b, 1);
    }
  }

  stop() {
    clearInterval(this.timer);
    this.timer = undefined;
  }
};
