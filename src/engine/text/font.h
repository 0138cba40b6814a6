#pragma once

#include <memory>
#include <string>

#include "engine/core/list.h"
#include "engine/scene/named_object.h"

namespace zarn {

class FontFace;

// A typeface with others that step in for characters that it lacks.
//
//   {$type: "Font", file: "NotoSansCJK-Regular.ttc", face: "Noto Sans CJK SC"}
//
// A file in a bundle that is a font can be used as it is.
class Font : public NamedObject {
 public:
  std::string file;  // one of the device's fonts, or a whole path
  std::string face;  // of a file with several; otherwise the first
  List<Ref<Font>> fallbacks;

  // What texts get that name no font, and what steps in last.
  static Ref<Font> Default();
  HIDDEN static void SetDefault(Ref<Font> font);

  // The paths of all fonts that the device has.
  static const List<std::string>& DeviceFonts();
  static Ref<Font> FromFile(const std::string& path);  // null when it can't be read
  HIDDEN static Own<Font> Read(std::string_view bytes);  // FormatError

  bool HasCharacter(int codePoint) const;  // this one alone, without those that step in

  // The typeface that draws a character.
  HIDDEN FontFace& FaceFor(char32_t character) const;
  HIDDEN FontFace& MainFace() const;

 private:
  FontFace* OwnFace() const;  // null when there is none
  FontFace* FaceWith(char32_t character, int depth = 0) const;

  mutable std::shared_ptr<FontFace> loaded;
  mutable std::string loadedFrom;
};

}  // namespace zarn
