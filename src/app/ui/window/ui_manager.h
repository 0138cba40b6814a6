#pragma once

#include <array>
#include <set>
#include <string>
#include <vector>

#include "app/render/pipeline/custom_render_parameter.h"
#include "app/render/pipeline/render_manager.h"
#include "app/ui/window/ui_window_base.h"
#include "engine/core/event.h"
#include "engine/gfx/material.h"
#include "engine/ui/canvas.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {
class ButtonAction;
class CanvasScaler;
}

namespace zarn::Moxa::VFX {
class VFXEffectHub;
class VFXEffectPlayer;
}

namespace zarn::Moxa::Input {
enum class LockFlag : int32_t;
}

namespace zarn::Moxa::UI {

class ActionGlyphMap;
class CursorEffect;
class UIStyleSheet;
class WindowSpecialization;

// Opens, finds and closes the windows of the game, by name. A window is a template "UI/Prefab/Window/<name>/<name>".
//
// Open ones stand in a stack, whose last child is the top window, or above it in the order that they ask for. Closed
// ones are kept and used again, until a change of scene lets go of them.
class UIManager : public Core::SingletonBehaviour<UIManager> {
 public:
  using AcquireWindowCallback = Delegate<void(Ptr<UIWindowBase>)>;
  using DelegateFindWindow = Delegate<bool(Ptr<UIWindowBase>)>;
  static constexpr int32_t MAX_CANVAS_LAYERS = 20;

  Event<Ptr<UIWindowBase>> OnWindowUninited, OnWindowInited;
  Event<> OnDestroyCachedWindows;
  Event<Ptr<UIWindowBase>> OnTopWindowChange;  // null while all are being destroyed
  // Requests to the scripts
  Event<std::string, Delegate<void()>> OnDialogOk;
  Event<int32_t, std::string, Ptr<Transform>> OnShowPrompt;
  Event<int32_t> OnClosePrompt;
  Event<std::string> OnShowHelp;
  Event<std::string, float> OnShowTips;
  Event<std::string> OnAntiAddictionTriggered;
  Event<> OnCanvasRootRectTransformChanged;

  // Authored
  Ptr<Camera> m_camera;
  Ptr<Canvas> m_canvasRoot;
  Ptr<Transform> m_windowNormal, m_windowOverlay, m_windowCache;
  Ptr<RectTransform> m_pdaSidePrompt;  // a panel that always stands in the top window; may be missing, like all below
  Ptr<CustomCamera> m_customCamera;    // shows the layers that open windows use
  Ref<Material> m_defaultMaterial;
  Ptr<RectTransform> m_cursorCanvas;
  Ptr<CursorEffect> m_cursorEffect;
  Ptr<RectTransform> m_touchCanvas;
  Ptr<VFX::VFXEffectPlayer> m_touchEffect;  // plays wherever the screen is touched
  int32_t m_touchEffectCount = 1;           // as many at once
  bool m_showTouchEffect = false;
  Ptr<Transform> m_overlayEffectRoot;
  Ptr<UIStyleSheet> uiStyleSheet;
  Ref<UIWindowAdaption> windowAdaption;
  Ref<zarn::Moxa::UI::WindowSpecialization> windowSpecialization;
  Ref<zarn::Moxa::UI::ActionGlyphMap> actionGlyphMap;
  Ptr<GameObject> WindowBlackEdge;
  Vector2 ResolutionPC{1920, 1080}, ResolutionMobile{1920, 1080};

  PROPERTY bool IsPortrait() const { return RenderManager::IsPortrait; }
  void SetIsPortrait(bool isPortrait) { RenderManager::IsPortrait = isPortrait; }
  PROPERTY Ptr<Camera> MainCamera() const { return m_camera; }
  PROPERTY Ptr<Canvas> CanvasRoot() const { return m_canvasRoot; }
  PROPERTY Ptr<Transform> WindowNormal() const { return m_windowNormal; }
  PROPERTY Ptr<Transform> WindowOverlay() const { return m_windowOverlay; }
  PROPERTY Ptr<RectTransform> PdaSidePrompt() const { return m_pdaSidePrompt; }
  PROPERTY Ptr<UIStyleSheet> StyleSheet() const NAMED("UIStyleSheet") { return uiStyleSheet; }
  PROPERTY Ref<zarn::Moxa::UI::ActionGlyphMap> ActionGlyphMap() const { return actionGlyphMap; }
  PROPERTY Ref<UIWindowAdaption> WindowAdaption() const { return windowAdaption; }

  // Opening. Null when there is no such window. The callback gets the window once it is open.
  Ptr<UIWindowBase> AcquireWindow(const std::string& name, bool silence = false, AcquireWindowCallback callback = nullptr);
  // Input for the interface is locked until the window is there.
  Task<Ptr<UIWindowBase>> AcquireWindowAsync(std::string name, AcquireWindowCallback callback = nullptr);
  Ptr<UIWindowBase> PreloadWindow(const std::string& name);  // into the cache

  // Finding
  Ptr<UIWindowBase> FindWindow(const std::string& name, bool includeCache = false) const;
  Ptr<UIWindowBase> FindWindowFromCache(const std::string& name) const;
  Ptr<UIWindowBase> FindWindowIf(const DelegateFindWindow& predicate, bool includeCache = false) const;
  PROPERTY Ptr<UIWindowBase> TopWindow() const;
  bool IsTopWindow(const std::string& name, bool ignoreTouchInput = false) const;
  List<Ptr<GameObject>> GetAllWindows() const;
  PROPERTY int32_t CachedWindowCount() const;
  HIDDEN std::vector<Ptr<UIWindowBase>> ActiveWindows() const;  // the lowest first

  // Closing
  void RecycleWindow(Ptr<GameObject> window, bool immediate = false, bool changeLevel = false);
  void RecycleWindow(const std::string& name, bool immediate = false);
  void DestroyWindow(Ptr<GameObject> window, bool immediate = false, bool changeLevel = false);
  void DestroyWindow(const std::string& name, bool immediate = false);
  bool DestroyCachedWindows();
  void DestroyAllWindows(bool force);
  void OnNavigation(const std::string& target);  // back to an open window; empty: to the one below
  bool BackToWindow(const std::string& name);

  // By the short name of a class of windows
  template <class T> HIDDEN Ptr<T> AcquireWindow() { return Cast<T>(AcquireWindow(NameOf<T>())); }
  template <class T> HIDDEN Ptr<T> FindWindow(bool includeCache = false) const {
    return Cast<T>(FindWindow(NameOf<T>(), includeCache));
  }
  template <class T> HIDDEN Ptr<T> FindWindowFromCache() const { return Cast<T>(FindWindowFromCache(NameOf<T>())); }
  template <class T> HIDDEN void RecycleWindow(bool immediate = false) { RecycleWindow(NameOf<T>(), immediate); }

  // Showing
  void ToggleWindowNormal(bool visible);
  void SetWindowVisibleByCanvas(const std::string& name, bool visible);
  void UpdateCanvasSortingLayer();
  void ResetResolution();
  float GetCanvasVerticalScale() const;
  Vector2 GetReferenceResolution() const;
  Vector2 GetCanvasResolution() const;
  void SetOrthographic(bool orthographic);

  Ptr<GameObject> CreateWidget(const std::string& path);
  Task<Ptr<GameObject>> CreateWidgetAsync(std::string path, Delegate<void(Ptr<GameObject>)> callback = nullptr);
  Ptr<VFX::VFXEffectHub> PlayFullScreenEffect(const std::string& effectName);

  void ShowDialogOk(const std::string& message, Delegate<void()> callback) { OnDialogOk.Raise(message, callback); }
  void ShowPrompt(int32_t type, const std::string& json, Ptr<Transform> node) { OnShowPrompt.Raise(type, json, node); }
  void ClosePrompt(int32_t type) { OnClosePrompt.Raise(type); }
  void ShowHelp(const std::string& windowName) { OnShowHelp.Raise(windowName); }
  void ShowTips(const std::string& text, float duration) { OnShowTips.Raise(text, duration); }
  void AntiAddictionTriggered(const std::string&) {}
  void DisableUIBase(bool) {}
  void EnableUIBase() {}
  void SetMultiTouch(bool) {}

  void ToggleTouchEffect(bool show);
  void StartCursorEffect(float time, bool fightCamera, float delayShow);
  void StopCursorEffect();

  // The panel that moves from window to window
  void PdaSidePromptSetParent(Ptr<Transform> node);
  void ReregisterInputGroupForPdaPanel();

  void ReleaseCache() override { DestroyAllWindows(false); }
  HIDDEN void Awake() override;

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  class LoadingLock;
  struct SortingLayerContext {
    int32_t sortingLayerId = 0;
    int32_t sortingLayer = 0;  // its place in the list of layers; 0: there is no such one
  };
  template <class T> static std::string NameOf() { return std::string(TypeOf<T>().Name()); }

  void Update() override;
  void OnInputLocked(Input::LockFlag flags);

  // Names. A template for this platform goes before the plain one.
  static std::string GetSpecializedName(const std::string& name);
  static Ptr<UIWindowBase> FindBelow(const Ptr<Transform>& parent, const std::string& name);
  static bool IsCalled(const UIWindowBase& window, const std::string& name);

  // Opening
  Ptr<UIWindowBase> FindOnTop(const std::string& name);
  Ptr<UIWindowBase> TakeFromCache(const std::string& name);
  Ptr<GameObject> InstantiateFirst(const std::string& folder, const std::string& name);
  static Task<Ptr<GameObject>> InstantiateFirstAsync(Ref<UIManager> self, std::string folder, std::string name,
                                                     Delegate<void(Ptr<GameObject>)> callback);
  Ptr<UIWindowBase> OnWindowCreated(Ptr<GameObject> made, const std::string& baseName);
  void ShowWindow(const Ptr<UIWindowBase>& window, bool silence);
  void InitWindow(const Ptr<UIWindowBase>& window);
  void AddBlackEdge(const UIWindowBase& window);
  Ptr<Transform> LayerOf(const UIWindowBase& window) const;
  void SortWindow(const Ptr<UIWindowBase>& window);
  void LockWhileLoading(int32_t change);

  // Closing
  void RecycleWindowImpl(const Ptr<UIWindowBase>& window);
  void UninitWindow(const Ptr<UIWindowBase>& window);
  void FinishClosing(const std::string& name);
  void CloseNow(const Ptr<UIWindowBase>& window);
  std::vector<Ptr<UIWindowBase>> WindowsAbove(const Transform& window) const;  // in the stack, the top one first
  void UpdateWindowRendering(const UIWindowBase& window, bool visible);

  std::vector<Ptr<Canvas>> SplittableCanvases() const;
  void UpdateWindowMargin(bool force);
  void ApplyMargin(const Ptr<UIWindowBase>& window) const;

  void MakeTouchEffects();
  void ShowTouch(Vector2 screenPoint);

  void TakeSidePrompt(const UIWindowBase& window);
  void ReturnSidePrompt(const UIWindowBase& window);

  Ptr<CanvasScaler> m_canvasScaler;
  Ptr<RectTransform> m_canvasRootRectTransform;
  float m_lastScreenRatio = 0;
  Rect lastRect;
  std::array<SortingLayerContext, MAX_CANVAS_LAYERS> m_canvasLayerContexts;
  std::set<std::string> m_pendingAsyncWindows;
  int32_t loadsRunning = 0;
  List<Ptr<UIWindowBase>> closing;  // whose animation runs
  List<Ptr<VFX::VFXEffectPlayer>> m_touchEffectList;
  int32_t m_touchEffectIndex = 0;  // whose turn it is
  std::vector<Ptr<Transform>> m_pdaSidePromptRootStack;
  std::vector<Ptr<ButtonAction>> m_cachedPdaSidePromptButtonActions;
};

}  // namespace zarn::Moxa::UI
