// How much one sees where no lamp is. It gets dark and bright slowly, also once the battle is over.

const usual = [0.6, 0.8, 0.78], day = [1.6, 1.5, 1.25], night = [0.16, 0.22, 0.3];
const frame = 1000 / 60, step = 0.03;  // of the way

exports.Daylight = class Daylight {
  now = [...usual];

  rise() { this.turn(day); }
  fall() { this.turn(night); }
  calm() { if (this.timer) this.turn(usual); }

  turn(goal) {
    this.goal = goal;
    this.timer ??= setInterval(() => this.update(), frame);
  }

  // Rooms that wake bring their own light with them, so it goes on while that is another.
  update() {
    this.now = this.now.map((value, index) => value + (this.goal[index] - value) * step);
    const {RoleClearColors, SceneClearColors} = CS.ZarnRenderContext.Current;
    for (const colors of [RoleClearColors, SceneClearColors]) colors.Ambient = new CS.Color(...this.now, 1);
    if (this.goal === usual && Math.abs(this.now[0] - usual[0]) < 0.005) this.stop();
  }

  stop() {
    clearInterval(this.timer);
    this.timer = undefined;
  }
};
