/*
 * Shared helpers for the interface: places turned from one camera's space to another's, cached
 * number texts, colours, material effects, tweens and clips. Places go by way of screen points,
 * with the windows' camera as the usual interface camera. Material effects on a graphic first
 * fetch its own copy through UIExtensions::GetInstanceMaterial, so graphics sharing the original
 * stay as they are. The tween calls for a whole subtree share FindTweens, and the number cache
 * rests on a map and a queue that must change together.
 */
#include "app/ui/binding/ui_utility.h"

#include <algorithm>
#include <cmath>

#include "app/ui/binding/ui_extensions.h"
#include "app/ui/window/ui_manager.h"
#include "app/ui/window/ui_style_sheet.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/tween/tween_animation.h"
#include "engine/core/format.h"
#include "engine/core/nearly_equal.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/html_color.h"
#include "engine/gfx/screen.h"
#include "framework/locale/localization_manager.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::UI {

namespace {

// Null as long as there is no UIManager; the callers then answer with a zero position.
Ptr<Camera> CameraOfWindows() {
  const auto windows = UIManager::Instance();
  return windows ? windows->m_camera : nullptr;
}

}  // namespace

// ---- Places

Vector2 UIUtility::WorldToUIPos(Ptr<Camera> worldCamera, Vector3 world, Ptr<RectTransform> target) {
  return WorldToUIPos(worldCamera, CameraOfWindows(), world, target);
}

Vector2 UIUtility::WorldToUIPos(Ptr<Camera> worldCamera, Ptr<Camera> uiCamera, Vector3 world, Ptr<RectTransform> target) {
  // A zero result can also be a real position at the target's origin, so callers can't tell
  // failure from it.
  if (!worldCamera || !uiCamera || !target) return {};
  return target->ScreenToLocal(worldCamera->WorldToScreenPoint(world).XY(), uiCamera).value_or(Vector2());
}

Vector3 UIUtility::UIPosToWorld(Ptr<Camera> worldCamera, Ptr<RectTransform> target, float z) {
  const Ptr<Camera> uiCamera = CameraOfWindows();
  if (!worldCamera || !uiCamera || !target) return {};
  const Vector2 screen = uiCamera->WorldToScreenPoint(target->position()).XY();
  // The depth is the distance from the camera along z: a camera at -10 and a wanted z of 0 give
  // 10. This fits a camera that looks along the z axis.
  return worldCamera->ScreenToWorldPoint({screen, z - worldCamera->transform().position().z});
}

Vector3 UIUtility::ViewPortToUIPos(Vector3 viewport, Ptr<RectTransform> target) {
  const Ptr<Camera> uiCamera = CameraOfWindows();
  if (!uiCamera || !target) return {};
  const Vector2 screen = uiCamera->ViewportToScreenPoint(viewport).XY();
  return {target->ScreenToLocal(screen, uiCamera).value_or(Vector2()), 0};
}

// ---- Texts

const std::string& UIUtility::GetCacheString(int32_t number) {
  const auto found = CacheNumber.find(number);
  // The reference points into the cache, so it holds until the entry is dropped or the cache
  // cleared. Keep a copy for longer use.
  if (found != CacheNumber.end()) return found->second;
  // A full cache loses its older half in one go, so that not every new number has to evict one.
  // Age is that of the entry: a hit doesn't make it younger.
  if (CacheNumber.size() >= MAX_CHACHE_COUNT) {
    for (int32_t i = 0; i < MAX_CHACHE_COUNT / 2; ++i) {
      CacheNumber.erase(cachedSince.front());
      cachedSince.pop_front();
    }
  }
  // Queue and map must hold the same numbers, each once, or eviction would erase the wrong
  // entries.
  cachedSince.push_back(number);
  return CacheNumber[number] = std::to_string(number);
}

void UIUtility::ClearCacheString() {
  CacheNumber.clear();
  cachedSince.clear();
}

void UIUtility::SetString(Ptr<MeshText> text, const std::string& key) {
  const auto texts = Localization::LocalizationManager::Instance();
  // Without a localization manager the key itself is shown.
  if (text) text->SetText(texts ? texts->GetString(key) : key);
}

std::string UIUtility::CurLanguage() {
  const auto settings = SettingsManager::Instance();
  return settings && settings->MiscSettings ? settings->MiscSettings->language : "";
}

bool UIUtility::TryGetCurFontScale(const std::string& textStyle, float& scale) {
  // Stays 1 on the early exits, so a caller may go on with the normal size when no tier has been
  // chosen.
  scale = 1;
  const auto windows = UIManager::Instance();
  const auto settings = SettingsManager::Instance();
  if (!windows || !windows->uiStyleSheet || !settings || !settings->MiscSettings) return false;
  const List<TextStyle> tiers = windows->uiStyleSheet->GetStyleTiers(textStyle);
  const int32_t* chosen = settings->MiscSettings->styleSettings.Find(textStyle);
  if (chosen == nullptr || *chosen < 0 || *chosen >= tiers.Count()) return false;
  std::string digits = tiers[*chosen].openingDefinition;
  // Keeps the digits of the tier's opening tag: a size tag of 120% leaves 120, which makes a scale
  // of 1.2.
  std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
  const std::optional<float> percent = ParseFloat(digits);
  scale = percent.value_or(0) / 100;
  return percent.has_value();
}

// A zero-width space after each opening bracket keeps typed text from being read as a rich text
// tag, while it looks the same to the reader.
std::string UIUtility::PlainText(const std::string& typed) { return Replace(typed, "<", "<\u200B"); }

// ---- Colours

Color UIUtility::GetColor(const std::string& html) {
  // The leading # may be left out, and what can't be parsed becomes white. The eight digits that
  // GetColor makes from a Color can therefore be read back here.
  return ParseHtmlColor(html.starts_with('#') ? html : "#" + html).value_or(Color::White());
}

Color UIUtility::GetColor(uint32_t rgba) {
  // Red sits in the highest byte and alpha in the lowest: 0xFF8000FF gives red 1, green 128 / 255,
  // blue 0 and alpha 1.
  const auto channel = [rgba](int shift) { return static_cast<float>(rgba >> shift & 0xFF) / 255; };
  return {channel(24), channel(16), channel(8), channel(0)};
}

Color UIUtility::GetColor(int32_t red, int32_t green, int32_t blue, float alpha) {
  // Channels run from 0 to 255 but alpha from 0 to 1, and none of them is clamped here.
  return {static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255, alpha};
}

std::string UIUtility::GetColor(Color color) {
  const Color32 bytes = color;
  return Format("{0:X2}{1:X2}{2:X2}{3:X2}", int32_t{bytes.r}, int32_t{bytes.g}, int32_t{bytes.b}, int32_t{bytes.a});
}

Color UIUtility::GetColor32(int32_t abgr) {
  // The opposite byte order to GetColor: red is lowest and alpha highest. Any alpha of 128 or more
  // makes the number negative, hence the shift on unsigned bits.
  const auto channel = [bits = static_cast<uint32_t>(abgr)](int shift) {
    return static_cast<uint8_t>(bits >> shift & 0xFF);
  };
  return Color32(channel(0), channel(8), channel(16), channel(24));
}

void UIUtility::ModifyParticleColor(Ptr<ParticleSystem> particles, Color color) {
  if (particles) particles->startColor = MinMaxColor(color);
}

// ---- Materials and meshes

void UIUtility::SetGrayLerp(Ptr<Graphic> graphic, float amount) {
  const Ref<Material> material = UIExtensions::GetInstanceMaterial(graphic);
  if (!material) return;
  // The keyword turns the shader's gray variant on; the amount then sets how far it goes.
  material->EnableKeyword("_ENABLEGRAYSCALE_ON");
  material->SetFloat("_GrayscaleLerp", amount);
}

// Masks leave a graphic its material, so this is the same one.
void UIUtility::SetGrayLerpFadeveil(Ptr<Graphic> graphic, float amount) {
  SetGrayLerp(graphic, amount);
  if (graphic) graphic->SetAllDirty();
}

void UIUtility::SetTintColor(Ptr<Graphic> graphic, Color color, float intensity) {
  const Ref<Material> material = UIExtensions::GetInstanceMaterial(graphic);
  // Intensity counts in powers of two: 0 leaves the colour, 1 doubles it, -1 halves it. Alpha is
  // set to 1 because the multiplication has scaled it too.
  if (material) material->SetColor("_TintColor", (color * std::exp2(intensity)).WithAlpha(1));
}

void UIUtility::SetTintColor(Ptr<Renderer> renderer, Color color, float intensity) {
  // Unlike the overload for graphics, this makes no copy: the change shows on whatever else uses
  // the same shared material. Here the alpha of the given colour is kept.
  const Ref<Material> material = renderer ? renderer->sharedMaterial() : nullptr;
  if (material) material->SetColor("_TintColor", (color * std::exp2(intensity)).WithAlpha(color.a));
}

const UIUtility::PopulateMesh& UIUtility::OnPopulateMeshDelegate() {
  static const PopulateMesh populate = [](const Ptr<Graphic>& graphic, MeshBuilder& mesh) { graphic->PopulateMesh(mesh); };
  return populate;
}

Ref<Mesh> UIUtility::BakeUIMesh(Ptr<Transform> root) {
  // Callers get a mesh in any case; without a graphic below the root it is empty.
  const Ref<Mesh> mesh = MakeRef<Mesh>();
  const Ptr<Graphic> graphic = root ? root->GetComponentInChildren<Graphic>() : nullptr;
  if (!graphic) return mesh;
  MeshBuilder builder(*mesh);
  OnPopulateMeshDelegate()(graphic, builder);
  // Taken after the graphic has filled the mesh, since the box must enclose the finished vertices.
  const Bounds box = mesh->bounds();
  const Vector3 low = box.min(), size = box.size();
  for (Vertex& vertex : mesh->Vertices()) {
    // Spreads the second texture coordinates from 0 to 1 across the whole box: with x from -50 to
    // 150, a vertex at 0 gets 0.25. An axis without extent gets 0 instead of a division by zero.
    vertex.uv1 = {size.x > 0 ? (vertex.position.x - low.x) / size.x : 0,
                  size.y > 0 ? (vertex.position.y - low.y) / size.y : 0, 0, 0};
  }
  mesh->MarkChanged();
  return mesh;
}

// ---- Tweens

Ref<Tween> UIUtility::GlissaFloat(Tweens::Getter<float> get, Tweens::Setter<float> set, float end, float duration) {
  return Tweens::AnimateFloat(std::move(get), std::move(set), end, duration);
}
Ref<Tween> UIUtility::GlissaColor(Tweens::Getter<Color> get, Tweens::Setter<Color> set, Color end, float duration) {
  return Tweens::AnimateColor(std::move(get), std::move(set), end, duration);
}
Ref<Tween> UIUtility::GlissaPosition(Tweens::Getter<Vector3> get, Tweens::Setter<Vector3> set, Vector3 end, float duration) {
  return Tweens::AnimateVector3(std::move(get), std::move(set), end, duration);
}
Ref<Tween> UIUtility::GlissaPosition(Ptr<Transform> node, Vector3 end, float duration) {
  // Null without a node, so check the result before chaining on it.
  return node ? Tweens::AnimateMember(node, "position", {end.x, end.y, end.z}, duration) : nullptr;
}

std::vector<Ref<Tween>> UIUtility::FindTweens(const Ptr<Transform>& root, const std::string& id) {
  std::vector<Ref<Tween>> found;
  if (!root) return found;
  for (const Ptr<TweenAnimation>& animation : root->GetComponentsInChildren<TweenAnimation>()) {
    // An empty id selects all tweens under the root.
    if (id.empty() || animation->id == id) found.push_back(animation->NeedTween());
  }
  return found;
}

float UIUtility::PlayAllTween(Ptr<Transform> root, const std::string& id, bool restart) {
  float longest = 0;
  for (const Ref<Tween>& tween : FindTweens(root, id)) {
    if (restart) tween->Restart();
    else tween->Play();
    // The delay counts towards the time, further loops don't: a delay of 0.5 and a duration of 2
    // give 2.5. Without a matching tween the result is 0.
    longest = std::max(longest, tween->delay + tween->duration());
  }
  return longest;
}

void UIUtility::PauseAllTween(Ptr<Transform> root, const std::string& id) {
  for (const Ref<Tween>& tween : FindTweens(root, id)) tween->Pause();
}

void UIUtility::StopAllTween(Ptr<Transform> root, const std::string& id, bool) {
  for (const Ref<Tween>& tween : FindTweens(root, id)) {
    // Tweens that run once can be completed. Others are put just short of the end of a cycle,
    // where they show their final value.
    if (tween->loops == 0 || tween->loops == 1) tween->Complete();
    else tween->Goto(std::nextafter(tween->duration(), 0.0f));  // at the duration itself the next cycle begins
  }
}

void UIUtility::RewindAllTween(Ptr<Transform> root, const std::string& id) {
  for (const Ref<Tween>& tween : FindTweens(root, id)) tween->Rewind();
}

// Gives the time at which the tween's curve has a key with this value, or -1. Occurrence 2 means
// the second such key, -1 the last one; 0 finds none. From 10 to 20, a key of value 0.5 at time
// 0.4 stands for 15; with a duration of 2 and a delay of 1 the answer is 1.8.
float UIUtility::FindTweenValueAtTime(Ptr<TweenAnimation> tween, float value, int32_t occurrence) {
  if (!tween || tween->from.empty() || tween->to.empty()) return -1;
  List<Keyframe> keys = tween->easeCurve.keys;
  if (occurrence < 0) std::ranges::reverse(keys);
  const float start = tween->from[0], end = tween->to[0];
  // Widened first, because the smallest 32-bit number has no positive counterpart.
  int64_t wanted = std::abs(int64_t{occurrence});
  for (const Keyframe& key : keys) {
    if (!AreNearlyEqual(start + (end - start) * std::clamp(key.value, 0.0f, 1.0f), value)) continue;
    if (--wanted == 0) return key.time * tween->duration + tween->delay;
  }
  return -1;
}

// ---- Clips

void UIUtility::PlayAnimationInstance(Ptr<Animation> animation, const std::string& clip, int32_t templateCount) {
  if (!animation || clip.empty()) return;
  // The former clone has to go first, as the new one takes the same name.
  StopAnimationInstance(animation, templateCount);
  const Ref<AnimationState> state = animation->GetState(clip);
  if (!state || !state->clip) return;
  // Plays a copy, so the template's clip is left untouched.
  animation->AddClip(MakeRef<AnimationClip>(*state->clip), "Clone");
  animation->Play("Clone");
}

void UIUtility::StopAnimationInstance(Ptr<Animation> animation, int32_t templateCount) {
  // templateCount is how many clips the object has by itself. Having more than that means a clone
  // was added; otherwise there is nothing to remove.
  if (!animation || animation->clipCount() <= templateCount) return;
  animation->Stop();
  animation->RemoveClip("Clone");
}

Routine UIUtility::CaptureScreen() {
  // The frame must be fully drawn before its picture is copied.
  co_await WaitEndOfFrame();
  const Ptr<GameObject> plane = GameObject::Find("Plane");
  Graphics* graphics = Graphics::Current();
  if (!plane || graphics == nullptr) co_return;
  const Ref<Texture2D> picture = graphics->CopyPicture();
  // Stretches the plane to the picture's shape: 1920 by 1080 gives a width of about 1.78 to a
  // height of 1.
  plane->transform().SetLocalScale({static_cast<float>(picture->width()) / static_cast<float>(picture->height()), 1, 1});
  const Ptr<MeshRenderer> renderer = plane->GetComponent<MeshRenderer>();
  if (renderer && renderer->material()) renderer->material()->SetMainTexture(picture);
}

}  // namespace zarn::Moxa::UI
