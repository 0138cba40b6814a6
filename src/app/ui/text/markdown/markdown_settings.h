/*
 * Holds the switches and measures that the Markdown steps read. The kinds of markup have their own
 * structs, and MarkdownRenderingSettings gathers them for one call. Without changes everything but
 * superscript is rendered. Nothing is checked here: the measures go into the tags as they are.
 */
#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/gfx/color.h"

// What a Markdown text becomes. Sizes are in parts of the font's size, where they aren't pixels.
namespace zarn::Moxa::UI::Markdown {

struct BoldSettings {
  bool RenderBold = true;
};
struct ItalicSettings {
  bool RenderItalics = true;
};
struct StrikethroughSettings {
  bool RenderStrikethrough = true;
};
struct SuperscriptSettings {
  // Must be on for the chain form to count as well.
  bool RenderSuperscript = false;
  bool RenderChainSuperscript = true;  // ^(of several words)
};

struct MonospaceSettings {
  bool RenderMonospace = true;
  bool UseCustomFont = true;
  std::string FontAssetPathRelativeToResources = "Noto/Noto Mono/NotoMono-Regular";
  bool DrawOverlay = true;
  Color OverlayColor{0, 0, 0, 60 / 255.0f};
  float OverlayPaddingPixels = 25;
  // CharacterSpacing counts only with this on, just as the overlay's color and padding need
  // DrawOverlay.
  bool ManuallySetCharacterSpacing = false;
  float CharacterSpacing = 0.69f;
  bool AddSeparationSpacing = true;
  float SeparationSpacing = 0.3f;
};

struct ListSettings {
  bool RenderUnorderedLists = true, RenderOrderedLists = true;
  std::string UnorderedListBullet = "•";
  std::string OrderedListNumberSuffix = ".";
  float VerticalOffset = 0.5f;  // around a list
  // The width for one level, with the bullet at its right end. The content starts
  // ContentSeparationPixels further on, so at 70 pixels for level 1.
  float BulletOffsetPixels = 60;
  float ContentSeparationPixels = 10;
};

struct LinkSettings {
  bool RenderLinks = true, RenderAutoLinks = true;
  Color LinkColor{29 / 255.0f, 124 / 255.0f, 234 / 255.0f, 1};
};

enum class HeaderCase : int32_t { None = 0, Uppercase = 1, Smallcaps = 2, Lowercase = 3 };
struct HeaderData {
  // Written into the size tag as it is, so a new level needs a value other than this 0.
  float Size = 0;
  bool Bold = false, Underline = false;
  HeaderCase Case = HeaderCase::None;
  float VerticalSpacing = 0;  // below it

  HeaderData() = default;
  HeaderData(float size, bool bold, bool underline, float verticalSpacing)
      : Size(size), Bold(bold), Underline(underline), VerticalSpacing(verticalSpacing) {}
};
struct HeaderSettings {
  bool RenderPoundSignHeaders = true, RenderLineHeaders = true;
  // The place in the list is the level: # and a line of = take the first entry, ## and a line of -
  // the second. The length is the limit: with four entries "##### a" stays plain.
  List<HeaderData> Levels{{2, true, true, 0.45f}, {1.7f, true, true, 0.3f}, {1.5f, true, false, 0}, {1.3f, true, false, 0}};
};

struct MarkdownRenderingSettings {
  BoldSettings Bold;
  ItalicSettings Italics;
  StrikethroughSettings Strikethrough;
  MonospaceSettings Monospace;
  ListSettings Lists;
  LinkSettings Links;
  HeaderSettings Headers;
  SuperscriptSettings Superscript;

  static MarkdownRenderingSettings Default() { return {}; }
};

}  // namespace zarn::Moxa::UI::Markdown
