#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

#include "engine/core/task.h"

namespace zarn {

// The places of a frame, in their order. The main loop itself runs posted work before `Input`, waits that
// are due between `Update` and `Tweens`, and waits for the end of the frame before `Destruction`.
enum class FramePhase {
  Input,         // devices
  UiEvents,
  FixedUpdate,   // 0 to n times
  Update,
  Tweens,
  SceneTick,     // the scene controller: the battle's frame
  Animation,     // animators and timelines
  LateUpdate,
  SceneLateTick,
  Effects,       // the effect manager's own tweens
  Layout,
  Render,
  Destruction,
};

class MainLoop {
 public:
  // A whole frame that took this long.
  static void Step(double realSeconds);

  // Has `call` called at a place of every frame, until the result is dropped. Lower orders come first. An
  // error that leaves it is logged, and the frame goes on.
  using Hook = std::shared_ptr<void>;
  [[nodiscard]] static Hook AddHook(FramePhase phase, int order, std::function<void()> call);

  // From any thread: runs `work` on the main thread at the beginning of the next frame.
  static void Post(std::function<void()> work);
  static bool IsMainThread();

  // Runs `work` on a worker thread, which may touch no Object. The task ends on the main thread.
  template <class F, class T = std::invoke_result_t<F>> static Task<T> RunOnWorker(F work) {
    auto source = std::make_shared<TaskSource<T>>();
    const Task<T> task = source->GetTask();
    RunDetached([work = std::move(work), source = std::move(source)]() mutable {
      std::function<void()> end;
      try {
        if constexpr (std::is_void_v<T>) {
          work();
          end = [source] { source->SetResult(); };
        } else {
          end = [source, result = std::make_shared<T>(work())] { source->SetResult(std::move(*result)); };
        }
      } catch (...) {
        end = [source, error = std::current_exception()] { source->SetError(error); };
      }
      source = nullptr;  // the main thread drops it last
      Post(std::move(end));
    });
    return task;
  }

  static void Quit(int exitCode = 0);
  static std::optional<int> ExitCode();  // nothing until somebody wants to quit

  // Waits for the workers, delivers their results, cancels every wait and starts anew. What still hasn't
  // ended when the patience has is left behind, with an error in the log.
  static void Shutdown(std::chrono::milliseconds patience = std::chrono::seconds(5));

 private:
  static void RunPhase(FramePhase phase);
  static void RunPosted();
  static void RunDetached(std::function<void()> work);
};

}  // namespace zarn
