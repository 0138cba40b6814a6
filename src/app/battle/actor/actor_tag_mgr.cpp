#include "app/battle/actor/actor_tag_mgr.h"

namespace zarn {

void ActorTagMgr::SetTag(const std::string& tag) { m_Tags = {tag}; }

void ActorTagMgr::SetTags(const List<std::string>& tags) { m_Tags = tags; }

void ActorTagMgr::AppendTag(const std::string& tag) {
  if (!HasTag(tag)) m_Tags.push_back(tag);
}

void ActorTagMgr::RemoveTag(const std::string& tag) { m_Tags.Remove(tag); }

bool ActorTagMgr::HasAllTags(const std::string& tag1, const std::string& tag2, const std::string& tag3,
                             const std::string& tag4) const {
  return HasTag(tag1) && HasTag(tag2) && (tag3.empty() || HasTag(tag3)) && (tag4.empty() || HasTag(tag4));
}

bool ActorTagMgr::HasAnyTags(const std::string& tag1, const std::string& tag2, const std::string& tag3,
                             const std::string& tag4) const {
  return HasTag(tag1) || HasTag(tag2) || (!tag3.empty() && HasTag(tag3)) || (!tag4.empty() && HasTag(tag4));
}

}  // namespace zarn
