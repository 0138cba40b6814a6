/*
 * Builds a lookup by name from the list of an asset; until Load has run, and for unknown names,
 * the answer is null.
 */
#include "app/audio/movie/subtitle_collection.h"

namespace zarn::Moxa::Sonavox {

void SubtitleCollection::Load() {
  m_subtitle2info.clear();
  for (const Ref<SubtitleData>& data : List) {
    if (data) m_subtitle2info[data->Name] = data;
  }
}

Ref<SubtitleData> SubtitleCollection::GetSubtitleData(const std::string& name) const {
  const auto found = m_subtitle2info.find(name);
  return found == m_subtitle2info.end() ? nullptr : found->second;
}

}  // namespace zarn::Moxa::Sonavox
