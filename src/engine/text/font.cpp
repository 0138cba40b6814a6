/*
 * Finds which typeface draws a character. Font files are opened lazily: OwnFace loads what `file`
 * and `face` name and loads again when they change, while a font read from bytes has no `file` and
 * keeps the face it got. FaceFor asks the font and its fallbacks, then the default font and its
 * fallbacks, and at last takes MainFace, which need not have the character.
 */
#include "engine/text/font.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "engine/assets/asset_kind.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/text/font_face.h"

namespace zarn {

namespace {

constexpr std::string_view endings[] = {".ttf", ".otf", ".ttc"};

bool IsFontFile(const std::string& path) {
  return std::any_of(std::begin(endings), std::end(endings),
                     [&](std::string_view ending) { return EndsWithIgnoreCase(path, ending); });
}

List<std::string> FindDeviceFonts() {
  const char* home = std::getenv("HOME");
  List<std::string> found;
  for (const std::string& folder :
       {std::string("/usr/share/fonts"), std::string("/usr/local/share/fonts"), std::string("/system/fonts"),
        std::string(home != nullptr ? home : "") + "/.local/share/fonts"}) {
    std::error_code error;  // a folder that isn't there has no fonts
    for (auto file = std::filesystem::recursive_directory_iterator(folder, error);
         file != std::filesystem::recursive_directory_iterator(); file.increment(error)) {
      if (IsFontFile(file->path())) found.push_back(file->path());
    }
  }
  // Directories list their files in no fixed order; sorting makes the choices of PathOf and
  // FindDefault repeatable.
  std::sort(found.begin(), found.end());
  return found;
}

std::string PathOf(const std::string& file) {
  if (file.starts_with('/')) return file;
  // A bare name picks the first device font with exactly that file name; an unknown one is passed
  // on unchanged.
  for (const std::string& path : Font::DeviceFonts()) {
    if (std::filesystem::path(path).filename() == file) return path;
  }
  return file;
}

const AssetKind fontKind("Font", {".ttf", ".otf", ".ttc"}, [](AssetSource& source) {
  Own<Font> font = Font::Read(source.bytes);
  font->SetName(source.name);
  return Own<NamedObject>(std::move(font));
});

Ref<Font>& DefaultFont() {
  static auto* font = new Ref<Font>;  // outlives every user
  return *font;
}

Ref<Font> FindDefault() {
  Ref<Font> font = MakeRef<Font>();
  font->SetName("Default");
  font->file = "NotoSansCJK-Regular.ttc";
  font->face = "Noto Sans CJK SC";
  // Having an 'a' shows that a file opened and has plain letters; each new `file` below makes
  // OwnFace load again.
  if (font->HasCharacter('a')) return font;
  for (const std::string& path : Font::DeviceFonts()) {
    font->file = path;
    if (font->HasCharacter('a')) return font;
  }
  throw IoError("There is no font on this device.");
}

}  // namespace

Ref<Font> Font::Default() {
  // After SetDefault with null the next call searches the device again.
  if (!DefaultFont()) DefaultFont() = FindDefault();
  return DefaultFont();
}

void Font::SetDefault(Ref<Font> font) { DefaultFont() = std::move(font); }

const List<std::string>& Font::DeviceFonts() {
  // The device is searched once, so fonts installed later don't show until the program restarts.
  static const auto* fonts = new List<std::string>(FindDeviceFonts());
  return *fonts;
}

Ref<Font> Font::FromFile(const std::string& path) {
  Ref<Font> font = MakeRef<Font>();
  font->SetName(std::filesystem::path(path).stem());
  font->file = path;
  return font->OwnFace() != nullptr ? font : nullptr;
}

Own<Font> Font::Read(std::string_view bytes) {
  Own<Font> font = MakeOwn<Font>();
  font->loaded = FontFace::Read(bytes, "");
  if (!font->loaded) throw FormatError("This is no font.");
  return font;
}

FontFace* Font::OwnFace() const {
  if (file.empty()) return loaded.get();
  const std::string_view from = loadedFrom;
  // Compares with file + '\n' + face piece by piece, without building that string on each call.
  if (from.size() != file.size() + 1 + face.size() || !from.starts_with(file) || !from.ends_with(face)) {
    // Noted before opening, so a file that can't be read is tried and logged once, not on every
    // call.
    loadedFrom = file + '\n' + face;
    loaded = FontFace::Open(PathOf(file), face);
    if (!loaded) Log(LogLevel::Warning, "Text", Format("there is no font {0}", file));
  }
  return loaded.get();
}

bool Font::HasCharacter(int codePoint) const {
  const FontFace* own = OwnFace();
  return own != nullptr && codePoint >= 0 && own->Has(static_cast<char32_t>(codePoint));
}

FontFace* Font::FaceWith(char32_t character, int depth) const {
  constexpr int deepest = 8;  // fonts may name each other
  FontFace* own = OwnFace();
  if (own != nullptr && own->Has(character)) return own;
  // The check comes after the font's own face, so fonts at depths 0 to 8 are asked; fonts naming
  // each other in a circle end here.
  if (depth == deepest) return nullptr;
  for (const Ref<Font>& other : fallbacks) {
    if (FontFace* found = other ? other->FaceWith(character, depth + 1) : nullptr) return found;
  }
  return nullptr;
}

FontFace& Font::FaceFor(char32_t character) const {
  if (FontFace* found = FaceWith(character)) return *found;
  if (FontFace* found = Default()->FaceWith(character)) return *found;
  return MainFace();
}

FontFace& Font::MainFace() const {
  FontFace* own = OwnFace();
  // Stops the recursion: the default font has nobody else to ask.
  if (own == nullptr && Default() == this) throw IoError("The font of all texts can't be read.");
  return own != nullptr ? *own : Default()->MainFace();
}

}  // namespace zarn
