#include "app/battle/actor/actor_tag_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorTagMgr::SetTag(const std::string&) { ThrowNotBuilt("ActorTagMgr.SetTag"); }
void ActorTagMgr::SetTags(const List<std::string>&) { ThrowNotBuilt("ActorTagMgr.SetTags"); }
void ActorTagMgr::AppendTag(const std::string&) { ThrowNotBuilt("ActorTagMgr.AppendTag"); }
void ActorTagMgr::RemoveTag(const std::string&) { ThrowNotBuilt("ActorTagMgr.RemoveTag"); }
bool ActorTagMgr::HasAllTags(const std::string&, const std::string&, const std::string&, const std::string&) const {
  NOT_BUILT("ActorTagMgr.HasAllTags");
  return {};
}
bool ActorTagMgr::HasAnyTags(const std::string&, const std::string&, const std::string&, const std::string&) const {
  NOT_BUILT("ActorTagMgr.HasAnyTags");
  return {};
}

}  // namespace zarn
