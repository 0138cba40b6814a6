/*
 * Shows the text of the clip that weighs most and hides the text's root when no clip has weight.
 * The mixer picks a localization key on each Process and hands it to the bound TLTextData, which
 * looks up the words when the key changes.
 */
#include "app/cinema/tracks/text_track.h"

#include "app/ui/binding/optional_parts.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/locale/localization_manager.h"

namespace zarn::CustomTimeline {

namespace {

// Of clips that blend the heaviest counts.
class TLTextMixBehaviour : public TimelineMixer {
 public:
  void Process(const Ptr<Object>& bound, std::span<const TimelineInput> inputs) override {
    const auto data = Cast<TLTextData>(bound);
    if (!data) return;
    std::string key;
    // Below any real weight, so without inputs it stays negative and the text is hidden. Of equal
    // weights the first wins; with 0.3 and 0.7 the second clip's key is taken.
    float heaviest = -1;
    for (const TimelineInput& input : inputs) {
      if (input.weight <= heaviest) continue;
      const auto text = Cast<TLTextBehaviour>(input.behaviour);
      key = text ? text->localizationKey : "";
      heaviest = input.weight;
    }
    constexpr float nothing = 1e-44f;
    data->UpdateContent(heaviest > nothing, key);
  }
};

}  // namespace

const Type* TLTextTrack::outputKind() const { return &TypeOf<TLTextData>(); }
Ref<TimelineMixer> TLTextTrack::CreateMixer(TimelineDirector&) { return MakeRef<TLTextMixBehaviour>(); }

void TLTextData::UpdateContent(bool enable, const std::string& key) {
  Parts::Show(Root, enable);
  // An empty key leaves the old words in place. Hiding doesn't clear the cached key, so the same
  // text comes back without a new lookup.
  if (!Text || key.empty() || key == _cachedKey) return;
  _cachedKey = key;
  const auto texts = Localization::LocalizationManager::Instance();
  Text->SetText(texts ? texts->GetString(key) : key);
}

}  // namespace zarn::CustomTimeline
