#pragma once

#include <deque>
#include <string>
#include <unordered_map>

#include "engine/anim/tween/tweens.h"
#include "engine/core/event.h"
#include "engine/gfx/camera.h"
#include "engine/ui/graphics/graphic.h"

namespace zarn {
class Animation;
class MeshText;
class ParticleSystem;
class TweenAnimation;
}

namespace zarn::Moxa::UI {

// Places, colours, numbers and tweens of the interface. What is missing leads to an answer that means nothing, and
// changes nothing.
struct UIUtility {
  static constexpr int32_t MAX_CHACHE_COUNT = 1024;

  // Places. Without a camera for the interface it is that of the windows.
  static Vector2 WorldToUIPos(Ptr<Camera> worldCamera, Vector3 world, Ptr<RectTransform> target);
  static Vector2 WorldToUIPos(Ptr<Camera> worldCamera, Ptr<Camera> uiCamera, Vector3 world, Ptr<RectTransform> target);
  static Vector3 UIPosToWorld(Ptr<Camera> worldCamera, Ptr<RectTransform> target, float z = 0);
  static Vector3 ViewPortToUIPos(Vector3 viewport, Ptr<RectTransform> target);

  // Texts
  static const std::string& GetCacheString(int32_t number);  // the same text each time, until the cache is thinned
  static void ClearCacheString();
  static void SetString(Ptr<MeshText> text, const std::string& key);
  PROPERTY static std::string CurLanguage();
  // How much larger than usual the player wants a style. 1 where he has chosen nothing, 0 where the tier names no size.
  static bool TryGetCurFontScale(const std::string& textStyle, float& scale);
  // What somebody has typed, for a place within a text with tags: nothing in it is read as one.
  static std::string PlainText(const std::string& typed);

  // Colours
  static Color GetColor(const std::string& html);  // with or without "#"; white when it can't be read
  static Color GetColor(uint32_t rgba);            // 0xRRGGBBAA
  static Color GetColor(int32_t red, int32_t green, int32_t blue, float alpha = 1);  // to 255
  static std::string GetColor(Color color);        // "RRGGBBAA"
  static Color GetColor32(int32_t abgr);           // 0xAABBGGRR
  static void ModifyParticleColor(Ptr<ParticleSystem> particles, Color color);

  // Each on a material of the graphic's own. An intensity of 1 doubles the light.
  static void SetGrayLerp(Ptr<Graphic> graphic, float amount);
  static void SetGrayLerpFadeveil(Ptr<Graphic> graphic, float amount);
  static void SetTintColor(Ptr<Graphic> graphic, Color color, float intensity);
  static void SetTintColor(Ptr<Renderer> renderer, Color color, float intensity);  // on the material that others share

  using PopulateMesh = Delegate<void(Ptr<Graphic>, MeshBuilder&)>;
  HIDDEN static const PopulateMesh& OnPopulateMeshDelegate();
  // The first graphic's mesh. Its uv1 goes from 0 to 1 over the whole of it.
  static Ref<Mesh> BakeUIMesh(Ptr<Transform> root);

  // Puts a listener in the place of all that code has added; those of templates stay.
  template <class... A> HIDDEN static void SetEventHandler(Event<A...>& event, Delegate<void(A...)> callback) {
    event.Clear();
    if (callback) event.Add(std::move(callback));
  }

  // Tweens
  static Ref<Tween> GlissaFloat(Tweens::Getter<float> get, Tweens::Setter<float> set, float end, float duration);
  static Ref<Tween> GlissaColor(Tweens::Getter<Color> get, Tweens::Setter<Color> set, Color end, float duration);
  static Ref<Tween> GlissaPosition(Tweens::Getter<Vector3> get, Tweens::Setter<Vector3> set, Vector3 end, float duration);
  static Ref<Tween> GlissaPosition(Ptr<Transform> node, Vector3 end, float duration);
  // Those of templates below an object, with this id; without one all. The first tells how long the longest cycle takes.
  static float PlayAllTween(Ptr<Transform> root, const std::string& id, bool restart = false);
  static void PauseAllTween(Ptr<Transform> root, const std::string& id);
  static void StopAllTween(Ptr<Transform> root, const std::string& id, bool finish = false);  // at their ends
  static void RewindAllTween(Ptr<Transform> root, const std::string& id);
  // When a tween with a curve passes a value for the n-th time, from the end for n below 0. -1: never.
  static float FindTweenValueAtTime(Ptr<TweenAnimation> tween, float value, int32_t occurrence = 1);

  // Plays a clip as a copy, "Clone". `templateCount` is how many clips the component has without it.
  static void PlayAnimationInstance(Ptr<Animation> animation, const std::string& clip, int32_t templateCount);
  static void StopAnimationInstance(Ptr<Animation> animation, int32_t templateCount);

  // Shows the next picture of the screen on the object "Plane".
  HIDDEN static Routine CaptureScreen();

 private:
  static std::vector<Ref<Tween>> FindTweens(const Ptr<Transform>& root, const std::string& id);

  static inline std::unordered_map<int32_t, std::string> CacheNumber;
  static inline std::deque<int32_t> cachedSince;  // the oldest first
};

}  // namespace zarn::Moxa::UI
