/*
 * Finds the template name for the running platform, first among names given for the window, then
 * by suffix, and otherwise keeps the base name.
 */
#include "app/ui/window/window_specialization.h"

namespace zarn::Moxa::UI {
namespace {

template <class T> const T* FindPlatform(const List<T>& entries, std::initializer_list<Platform> wanted) {
  // The order of the wanted platforms counts, not that of the entries.
  for (const Platform platform : wanted) {
    for (const T& entry : entries) {
      if (entry.platform == platform) return &entry;
    }
  }
  return nullptr;
}

}  // namespace

std::string WindowSpecialization::GetWindowSpecializedName(const std::string& baseName) const {
  const Platform running = Criteria::RuntimePlatform;
  if (running == Platform::Unknown) return baseName;
  for (const SpecializationEntry& entry : windowSpecializationEntries) {
    if (entry.baseWindowName != baseName) continue;
    const PlatformEntry* own = FindPlatform(entry.platformEntries, {running, Platform::Android});
    // An entry with an empty name leads on to the suffix; Android's name isn't tried in its place.
    if (own != nullptr && !own->windowName.empty()) return own->windowName;
    break;
  }
  const auto* general = FindPlatform(platformSpecializationEntries, {running, Platform::Android, Platform::Unknown});
  // With only an Android entry of suffix "_M", "Bag" becomes "Bag_M" on every known platform.
  return general == nullptr ? baseName : baseName + general->suffix;
}

}  // namespace zarn::Moxa::UI
