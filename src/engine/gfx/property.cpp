/*
 * Numbers property names and stores shader values under those numbers. The name table lasts as
 * long as the program, while a sheet keeps its entries sorted by number, without duplicates, so
 * that they can be found by binary search. The typed getters go through the virtual Find, which a
 * derived class can extend; FindOwn looks at this sheet alone.
 */
#include "engine/gfx/property.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>

namespace zarn {

namespace {

struct Names {
  std::unordered_map<std::string_view, PropertyId> ids;
  // A name's position is its number. Each string has its own allocation, so the views used as keys
  // in ids stay valid when this vector grows.
  std::vector<std::unique_ptr<const std::string>> names;

  PropertyId Add(std::string_view name) {
    const std::string& kept = *names.emplace_back(std::make_unique<const std::string>(name));
    const auto id = static_cast<PropertyId>(names.size() - 1);
    ids.emplace(kept, id);
    return id;
  }
};

Names& AllNames() {
  static auto* names = [] {  // ids are also static objects of other sources
    auto* made = new Names;
    // This entry takes number 0, which is PropertyId::None; names added later start at 1.
    made->Add("");
    return made;
  }();
  return *names;
}

template <class T> T As(const PropertyValue* value) {
  const T* found = value != nullptr ? std::get_if<T>(value) : nullptr;
  return found != nullptr ? *found : T();
}

bool AreEqual(const PropertyValue& a, const PropertyValue& b) {
  // Values of different kinds are unequal; without this check the std::get below would throw.
  if (a.index() != b.index()) return false;
  return std::visit(
      [&]<class T>(const T& value) {
        const T& other = std::get<T>(b);
        // Textures count as equal when they are the same object. Other values are compared by
        // their bytes, so a NaN equals an identical NaN, but 0 differs from -0.
        if constexpr (std::same_as<T, Ref<Texture>>) return value.Get() == other.Get();
        else return std::memcmp(&value, &other, sizeof(T)) == 0;
      },
      a);
}

}  // namespace

PropertyId PropertyToID(std::string_view name) {
  Names& all = AllNames();
  const auto found = all.ids.find(name);
  return found != all.ids.end() ? found->second : all.Add(name);
}

// A number that was not given out makes at() throw.
const std::string& PropertyName(PropertyId id) { return *AllNames().names.at(static_cast<size_t>(id)); }

bool PropertySheet::Entry::operator==(const Entry& other) const { return id == other.id && AreEqual(value, other.value); }

float PropertySheet::GetFloat(PropertyId id) const { return As<float>(Find(id)); }
Vector4 PropertySheet::GetVector(PropertyId id) const { return As<Vector4>(Find(id)); }
Matrix4x4 PropertySheet::GetMatrix(PropertyId id) const { return As<Matrix4x4>(Find(id)); }
Ref<Texture> PropertySheet::GetTexture(PropertyId id) const { return As<Ref<Texture>>(Find(id)); }
Color PropertySheet::GetColor(PropertyId id) const {
  const Vector4 v = GetVector(id);
  return {v.x, v.y, v.z, v.w};
}

void PropertySheet::Set(PropertyId id, PropertyValue value) {
  // Finds the first entry that isn't below the id. With ids 2, 5 and 9, setting 5 replaces its
  // value, and setting 7 inserts before 9.
  auto place = std::lower_bound(values.begin(), values.end(), id, [](const Entry& e, PropertyId i) { return e.id < i; });
  if (place != values.end() && place->id == id) place->value = std::move(value);
  else values.insert(place, {id, std::move(value)});
}

void PropertySheet::Remove(PropertyId id) {
  std::erase_if(values, [&](const Entry& entry) { return entry.id == id; });
}

void PropertySheet::TakeValues(const PropertySheet& other) {
  for (const Entry& entry : other.values) Set(entry.id, entry.value);
}

// The pointer leads into the vector, so a later Set, Remove or Clear can make it invalid.
const PropertyValue* PropertySheet::FindOwn(PropertyId id) const {
  auto place = std::lower_bound(values.begin(), values.end(), id, [](const Entry& e, PropertyId i) { return e.id < i; });
  return place != values.end() && place->id == id ? &place->value : nullptr;
}

}  // namespace zarn
