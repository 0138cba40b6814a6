/*
 * Keeps the open windows as a stack whose last element has the focus. Opening loads a template,
 * sets it up and moves the focus from the window below; closing takes the window out, destroys it
 * and gives the focus back. Every lookup first drops windows that were destroyed elsewhere.
 */
#include "app/ui/windows.h"

#include "app/render/pipeline/custom_render_parameter.h"
#include "app/render/pipeline/render_manager.h"
#include "engine/ui/canvas.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn {

using Moxa::Asset::AssetManagerBase;

namespace {

// All windows are seen through one camera, which looks at a place of their own.
Ptr<Camera> FindCamera() {
  if (RenderManager::UICamera) return RenderManager::UICamera;
  const Ptr<GameObject> eye = GameObject::Create("UICamera");
  // The windows of all scenes share this camera, so it has to outlive the scene that first needed
  // it.
  NamedObject::DontDestroyOnLoad(eye);
  eye->transform().SetPosition({0, -5000, 0});
  const Ptr<Camera> camera = eye->AddComponent<Camera>();
  camera->orthographic = true;
  camera->depth = 100;
  // Clearing only depth leaves the picture of earlier cameras visible behind the windows.
  camera->clearFlags = CameraClearFlags::Depth;
  eye->AddComponent<CustomCamera>()->Parameter->mode = CameraMode::Canvas;
  return RenderManager::UICamera = camera;
}

}  // namespace

void Windows::ForgetEnded() {
  // A destroyed window leaves a pointer that tests as null.
  std::erase_if(open, [](const Ptr<UIWindowBase>& window) { return !window; });
}

Ptr<UIWindowBase> Windows::Top() {
  ForgetEnded();
  return open.empty() ? nullptr : open.back();
}

Ptr<UIWindowBase> Windows::Find(const std::string& name) {
  ForgetEnded();
  for (const Ptr<UIWindowBase>& window : open) {
    if (window->name() == name) return window;
  }
  return nullptr;
}

Ptr<UIWindowBase> Windows::Open(const std::string& name) {
  if (const Ptr<UIWindowBase> present = Find(name)) return present;
  return Show(name, AssetManagerBase::Instance()->InstantiatePrefab("UI/" + name));
}

// The name is taken by value, since the coroutine goes on after the caller's string may have
// ended.
Task<> Windows::OpenAsync(std::string name) {
  if (Find(name)) co_return;
  Show(name, co_await AssetManagerBase::Instance()->InstantiatePrefabAsync("UI/" + name));
}

Ptr<UIWindowBase> Windows::Show(const std::string& name, Ptr<GameObject> made) {
  if (!made) return nullptr;  // which the asset manager has reported
  const Ptr<UIWindowBase> window = made->GetComponent<UIWindowBase>();
  if (!window) {
    Moxa::Debug::LogTool::LogError("UI", name + " is no window");
    NamedObject::Destroy(made);
    return nullptr;
  }
  // Find() and Close() compare this name, so it must be the one that was asked for.
  made->SetName(name);
  if (const Ptr<Canvas> canvas = made->GetComponent<Canvas>()) {
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetWorldCamera(FindCamera());
  }
  // Must come before the push, after which Top() would be the new window itself.
  if (const Ptr<UIWindowBase> below = Top()) below->Focus(false);
  open.push_back(window);
  window->OnSetup();
  window->Init();
  // Asks for the top anew, because the window may have closed itself or opened another during
  // Init().
  FocusTop();
  return window;
}

void Windows::Close(const std::string& name) {
  const Ptr<UIWindowBase> window = Find(name);
  if (!window) return;
  // Taken out before Uninit(), so that code running there no longer finds it as open or on top.
  std::erase(open, window);
  window->Focus(false);
  window->Uninit();
  NamedObject::Destroy(&window->gameObject());
  FocusTop();
}

void Windows::FocusTop() {
  if (const Ptr<UIWindowBase> top = Top()) top->Focus(true);
}

void Windows::Back() {
  if (const Ptr<UIWindowBase> top = Top()) top->Back();
}

}  // namespace zarn
