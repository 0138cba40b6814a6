#include "framework/core/async_behaviour.h"

namespace zarn::Moxa::Core {

AsyncBehaviour::Operation AsyncBehaviour::Run(Routine (*wait)(Operation, float, Delegate<bool()>), float seconds,
                                              Delegate<bool()> predicate) {
  const Operation operation = MakeRef<AsyncBehaviourOperation>();
  Instance()->StartCoroutine(wait(operation, seconds, std::move(predicate)));
  return operation;
}

AsyncBehaviour::Operation AsyncBehaviour::NextUpdate() {
  return Run([](Operation operation, float, Delegate<bool()>) -> Routine {
    co_await WaitNextFrame();
    operation->SetDone();
  });
}

AsyncBehaviour::Operation AsyncBehaviour::EndOfFrame() {
  return Run([](Operation operation, float, Delegate<bool()>) -> Routine {
    co_await WaitEndOfFrame();
    operation->SetDone();
  });
}

AsyncBehaviour::Operation AsyncBehaviour::ForSeconds(float seconds) {
  return Run(
      [](Operation operation, float seconds, Delegate<bool()>) -> Routine {
        co_await WaitSeconds(seconds);
        operation->SetDone();
      },
      seconds);
}

AsyncBehaviour::Operation AsyncBehaviour::Until(Delegate<bool()> predicate) {
  return Run(
      [](Operation operation, float, Delegate<bool()> predicate) -> Routine {
        while (predicate && !predicate()) co_await WaitNextFrame();
        operation->SetDone();
      },
      0, std::move(predicate));
}

AsyncBehaviour::Operation AsyncBehaviour::ForFrames(int32_t frames) {
  return Until([frames]() mutable { return --frames < 0; });
}

}  // namespace zarn::Moxa::Core
