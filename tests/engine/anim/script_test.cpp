/*
 * Drives tweens, a sequence and a timeline from script and reads the results back as text after a
 * known number of steps.
 */
#include "engine/script_bench.h"

#include "animated.h"
#include "animation_bench.h"

namespace zarn {
namespace {

class ScriptedAnimation : public ScriptTest {
 protected:
  // The script side is the base class, so it is set up before this bench and taken down after it.
  AnimationBench bench;
};

TEST_F(ScriptedAnimation, TweensAndPlays) {
  bench.Make("{name: 'Hero', components: [{$type: 'Lamp'}, {$type: 'TimelineDirector'}]}");
  Eval(R"(
    const hero = CS.GameObject.Find('Hero'), lamp = hero.GetComponent(CS.Lamp);
    var done = 0, stopped = 0;
    const glow = CS.Tweens.AnimateFloat(() => lamp.brightness, value => { lamp.brightness = value }, 4, 0.2);
    glow.ease = CS.Ease.Linear;
    const move = CS.Tweens.AnimateMember(hero.transform, 'localPosition', [2, 0, 0], 0.2);
    move.easeFunction = (time, duration) => time / duration;
    const sequence = CS.Tweens.Sequence();
    sequence.Append(glow);
    sequence.Append(move);
    sequence.onComplete = () => ++done;

    const timeline = new CS.Timeline();
    timeline.duration = 0.2;
    const director = hero.GetComponent(CS.TimelineDirector);
    director.asset = timeline;
    director.stopped.add(ended => { stopped += ended === director });
    director.Play();
  )");
  // Each step is 0.1 seconds. The glow is halfway to 4 after one, and the move, appended behind
  // it, hasn't begun.
  bench.Step();
  EXPECT_EQ(Text("[lamp.brightness, hero.transform.localPosition.x]"), "2,0");
  // At 0.3 seconds the glow is done and the script's own ease gives 0.1 / 0.2, so x is 1. The
  // timeline of 0.2 has stopped once, and stopped is 1 only if the callback got the very same
  // director object.
  bench.Step(2);
  EXPECT_EQ(Text("[lamp.brightness, hero.transform.localPosition.x, done, stopped]"), "4,1,0,1");
  bench.Step(2);
  EXPECT_EQ(Text("[hero.transform.localPosition.x, done]"), "2,1");
}

}  // namespace
}  // namespace zarn
