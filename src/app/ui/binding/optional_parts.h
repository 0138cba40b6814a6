/*
 * Wraps calls on parts of the interface so that a null pointer is quietly skipped, and a template
 * without some part needs no tests in the calling code. Reads of a missing part give false or 0.
 * AppendTo is the exception: it throws, because a list whose items lack their component can't be
 * used.
 */
#pragma once

#include <string>

#include "app/ui/layout/template_lists.h"
#include "app/vfx/vfx_effect_player.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

// Parts that a template may lack: then nothing happens.
struct Parts {
  template <class T> static void Show(const Ptr<T>& part, bool isShown) {
    if constexpr (std::is_same_v<T, GameObject>) {
      // Setting the state only when it differs spares a needless switch of the object.
      if (part && part->activeSelf() != isShown) part->SetActive(isShown);
    } else {
      // A component is shown through its game object, so the call comes back to the branch above.
      // Everything on that object is hidden with it.
      if (part) Show(Ptr<GameObject>(&part->gameObject()), isShown);
    }
  }
  template <class T> static bool IsSeen(const Ptr<T>& part) { return part && part->isActiveAndEnabled(); }

  static void Write(const Ptr<Label>& label, const std::string& text) {
    // An unchanged text isn't set again, so callers may write at every update.
    if (label && label->text() != text) label->SetText(text);
  }
  static void Fill(const Ptr<Image>& image, float amount) {
    if (image) image->SetFillAmount(amount);
  }
  // It keeps its picture when there is no such one.
  static void Picture(const Ptr<Image>& image, const Ref<Sprite>& sprite) {
    if (image && sprite) image->SetSprite(sprite);
  }
  static void Paint(const Ptr<Graphic>& graphic, Color color) {
    if (graphic) graphic->SetColor(color);
  }
  template <class T> static void SetWidth(const Ptr<T>& part, float width) {
    if constexpr (std::is_same_v<T, RectTransform>) {
      // Axis 0 is the horizontal one, so the height stays as it is.
      if (part) part->SetSize(0, width);
    } else {
      if (part) part->rectTransform().SetSize(0, width);
    }
  }
  template <class T> static float WidthOf(const Ptr<T>& part) {
    if constexpr (std::is_same_v<T, RectTransform>) {
      return part ? part->rect().width : 0;
    } else {
      return part ? part->rectTransform().rect().width : 0;
    }
  }
  static void Restart(const Ptr<Moxa::VFX::VFXEffectPlayer>& effect) {
    if (effect) effect->RestartEffect();
  }

  // One more item of a list, which must have this component.
  template <class T> static Ptr<T> AppendTo(Moxa::UI::UIList& list) {
    const Ptr<GameObject> made = list.DuplicateAppendOne();
    const Ptr<T> item = made ? made->GetComponent<T>() : nullptr;
    // The item is already in the list when this is thrown.
    if (!item) throw InvalidOperationError("The items of " + list.name() + " lack their component");
    return item;
  }

  // Null when there is no such picture.
  static Ref<Sprite> SpriteOf(const std::string& atlas, const std::string& sprite, const Ptr<Object>& retainer) {
    // The atlas name serves as both folder and file: "Icons" leads to "UI/Atlas/Icons/Icons".
    return Ref<Sprite>(Moxa::Asset::AssetHelper::LoadSubAsset<Sprite>("UI/Atlas/" + atlas + "/" + atlas, sprite, retainer));
  }
};

}  // namespace zarn
