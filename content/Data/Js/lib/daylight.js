// How much one sees where no lamp is: it gets dark and bright slowly.

const usual = [0.6, 0.8, 0.78], day = [1.6, 1.5, 1.25], night = [0.16, 0.22, 0.3];
const step = 0.03;  // of the way, in each frame of the battle

exports.Daylight = class Daylight {
  now = [...usual];
  goal = usual;

  rise() { this.goal = day; }
  fall() { this.goal = night; }
  calm() { this.goal = usual; }

  tick() {
    this.now = this.now.map((value, index) => value + (this.goal[index] - value) * step);
    const {RoleClearColors, SceneClearColors} = CS.ZarnRenderContext.Current;
    for (const colors of [RoleClearColors, SceneClearColors]) colors.Ambient = new CS.Color(...this.now, 1);
  }
};
