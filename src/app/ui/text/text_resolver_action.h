#pragma once

#include <optional>

#include "app/ui/groups/input_action.h"
#include "app/ui/text/text_resolver.h"
#include "engine/assets/basic_assets.h"
#include "engine/gfx/sprite.h"
#include "engine/input/player.h"

namespace zarn {
enum class ActionDisplayType : int32_t;
}

namespace zarn::Moxa::UI {

// Whose keys and buttons the text beside it shows.
class TextContextProvider : public Component {
 public:
  zarn::PlayerSource playerSource = zarn::PlayerSource::AnyPlayer;
  UNSAVED Ref<Plexin::Controller> controller;  // null: the one that he used last

  PROPERTY zarn::PlayerSource PlayerSource() const { return playerSource; }
  void SetPlayerSource(zarn::PlayerSource source);
  PROPERTY Ref<Plexin::Controller> Controller() const { return controller; }
  void SetController(Ref<Plexin::Controller> newController);
};

// Remembers a text that names actions, and shows it anew when the player takes up another device.
class TextPopulator : public Component {
 public:
  Ptr<MeshText> m_text;  // null: the one beside it

  void SetContext(const std::string& sourceText, bool instant);
  void ManualUpdate() { Populate(); }
  void Populate();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void OnControllerChanged(Ptr<Plexin::Player>, Ptr<Plexin::Controller>) { Populate(); }
  template <class T> void OnChanged(T) { Populate(); }

  std::string m_sourceText;  // empty: no actions in it
  bool m_instant = false;
};

// Pictures that stand for actions whatever key does them.
struct ActionGlyphEntry {
  std::string action;
  Ref<Sprite> glyph;
  std::string path;  // "Asset.Sprite"
};
class ActionGlyphMap : public DataAsset {
 public:
  List<ActionGlyphEntry> glyphEntries;

  std::optional<ActionGlyphEntry> TryGetGlyphEntry(const std::string& action) const;
};

// Shows "<action=Attack>" as the picture of the button that does it, or by its name. Of <combo>…</combo> and
// <dynamic>…</dynamic> only the one stays that fits how the player plays.
class TextResolverAction : public ITextResolver {
 public:
  std::string Resolve(Ptr<MeshText> component, const std::string& text, bool instant) override;

  static inline zarn::PlayerSource PlayerSource = zarn::PlayerSource::AnyPlayer;
  static void PushContextProvider(Ptr<TextContextProvider> provider) { m_contextProvider.push_back(provider); }
  static void PopContextProvider() { m_contextProvider.pop_back(); }
  PROPERTY static float SpriteScale();
  PROPERTY static Ref<Plexin::Player> Player();
  PROPERTY static Ref<Plexin::Controller> Controller();
  HIDDEN static std::string SpriteTag(const std::string& path);  // for a text: "Asset.Sprite"

 private:
  static std::string ResolveActions(std::string text);
  static std::string ActionToButton(std::string_view action);

  static inline List<Ptr<TextContextProvider>> m_contextProvider;
};

}  // namespace zarn::Moxa::UI
