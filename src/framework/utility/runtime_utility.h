#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/gfx/picture_pass.h"
#include "engine/gfx/texture.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::Utility {

struct RuntimeUtilitly {
  struct SreenShotParam {
    Ptr<PicturePass> stack;  // through which the picture goes; none takes it as it is
    TextureFormat format = TextureFormat::RGBA32;
    Delegate<void(Ref<RenderTexture>)> callback;  // once the picture is there
  };
  // The next frame, without these objects. InvalidOperationError in a program that doesn't draw.
  static Ref<RenderTexture> TakeScreenShot(const SreenShotParam& param, bool isSceneView = false,
                                           std::vector<Ptr<GameObject>> excludeObjects = {});

  static std::string ToHumanreadable(int64_t i);  // "1.50 KB" of 1024 bytes each
  static std::string SizeString(int64_t value);   // "1.5 MB" of 1000 KB each
  HIDDEN static std::string& AppendSize(std::string& sb, int64_t value) { return sb += SizeString(value); }
  static std::string GetSystemLanguage();
  static float PixelToUnit(float size, const std::string& resolution, float pixSize) {
    return size / (resolution == "sd" ? pixSize * 0.4f : pixSize);
  }
  static void SetParent(Ptr<Transform> trans, Ptr<Transform> parent);
  template <class T> static bool ArrayCompare(const std::vector<T>* a, const std::vector<T>* b) {
    return a == b || (a != nullptr && b != nullptr && *a == *b);
  }
  static void OpenDirectory(const std::string&) {}  // Windows only

  static bool IsRunningOnWindows() { return false; }
  static bool IsRunningOnOsx() { return false; }
  static bool IsRunningOnLinux() { return true; }
  static bool IsRunningOnSteamDeck() { return false; }
};

}  // namespace zarn::Moxa::Utility
