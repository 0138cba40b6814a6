// How much one sees where no lamp is. It gets dark and bright slowly, also once the battle is over.

const usual = [0.6, 0.8, 0.78], day = [1.6, 1.5, 1.25], night = [0.16, 0.22, 0.3];
const dread = [0.2, 0.27, 0.36];  // what is left of the usual light for whoever has no nerves left
const frame = 1000 / 60, step = 0.03;  // of the way
const sky = ['Sky', 'SkyLeft', 'SkyRight'];  // pictures that no lamp reaches

exports.Daylight = class Daylight {
  now = [...usual];
  fear = 0;  // up to 1

  get goal() { return this.light ?? usual.map((value, index) => value + (dread[index] - value) * this.fear); }

  rise() { this.turn(day); }
  fall() { this.turn(night); }
  calm() { this.light = undefined; }
  follow(fear) {
    this.fear = fear;
    if (fear > 0) this.begin();
  }

  turn(light) {
    this.light = light;
    this.begin();
  }

  begin() { this.timer ??= setInterval(() => this.update(), frame); }

  // Rooms that wake bring their own light with them, so it goes on while that is another.
  update() {
    const {goal} = this;
    this.now = this.now.map((value, index) => value + (goal[index] - value) * step);
    const {RoleClearColors, SceneClearColors} = CS.ZarnRenderContext.Current;
    for (const colors of [RoleClearColors, SceneClearColors]) colors.Ambient = new CS.Color(...this.now, 1);
    this.tint();
    if (!this.light && this.fear === 0 && Math.abs(this.now[0] - usual[0]) < 0.005) this.stop();
  }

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
