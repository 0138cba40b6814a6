/*
 * A list of an actor's tags, read by index up to Count() or asked by name for one, all or some of
 * several.
 */
#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/object.h"

namespace zarn {

class ActorTagMgr : public Object {
 public:
  List<std::string> m_Tags;

  PROPERTY int32_t Count() const { return m_Tags.Count(); }
  // The index must lie from 0 to Count() - 1; the cast would turn -1 into the largest size_t.
  const std::string& operator[](int32_t index) const { return m_Tags[static_cast<size_t>(index)]; }
  void Clear();
  void SetTag(const std::string& tag);
  void SetTags(const List<std::string>& tags);
  void AppendTag(const std::string& tag);
  void RemoveTag(const std::string& tag);
  bool HasTag(const std::string& tag) const;
  // The first two are always asked for, the others when they aren't empty.
  bool HasAllTags(const std::string& tag1, const std::string& tag2, const std::string& tag3 = {},
                  const std::string& tag4 = {}) const;
  bool HasAnyTags(const std::string& tag1, const std::string& tag2, const std::string& tag3 = {},
                  const std::string& tag4 = {}) const;
};

}  // namespace zarn
