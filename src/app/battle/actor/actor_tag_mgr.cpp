/*
 * Keeps an actor's tags in one list that setting replaces whole, appending extends only by tags
 * not yet in it, and queries search.
 */
#include "app/battle/actor/actor_tag_mgr.h"

#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorTagMgr::Clear() {
  FSP_TRACK(2722);
  m_Tags.clear();
}

void ActorTagMgr::SetTag(const std::string& tag) {
  FSP_TRACK(2723);
  m_Tags = {tag};
}

// Duplicates in the given list aren't filtered out here, as AppendTag would do.
void ActorTagMgr::SetTags(const List<std::string>& tags) {
  FSP_TRACK(2724);
  m_Tags = tags;
}

void ActorTagMgr::AppendTag(const std::string& tag) {
  FSP_TRACK(2725);
  if (!m_Tags.Contains(tag)) m_Tags.push_back(tag);
}

void ActorTagMgr::RemoveTag(const std::string& tag) {
  FSP_TRACK(2726);
  m_Tags.Remove(tag);
}

bool ActorTagMgr::HasTag(const std::string& tag) const {
  FSP_TRACK(2727);
  return m_Tags.Contains(tag);
}

bool ActorTagMgr::HasAllTags(const std::string& tag1, const std::string& tag2, const std::string& tag3,
                             const std::string& tag4) const {
  FSP_TRACK(2728);
  const auto has = [this](const std::string& tag) { return m_Tags.Contains(tag); };
  // An empty tag3 or tag4 counts as met, so that a call with two tags rests on those two.
  return has(tag1) && has(tag2) && (tag3.empty() || has(tag3)) && (tag4.empty() || has(tag4));
}

bool ActorTagMgr::HasAnyTags(const std::string& tag1, const std::string& tag2, const std::string& tag3,
                             const std::string& tag4) const {
  FSP_TRACK(2729);
  const auto has = [this](const std::string& tag) { return m_Tags.Contains(tag); };
  // Here an empty tag3 or tag4 counts as missing instead; taken as met, it would make each two-tag
  // call true.
  return has(tag1) || has(tag2) || (!tag3.empty() && has(tag3)) || (!tag4.empty() && has(tag4));
}

}  // namespace zarn
