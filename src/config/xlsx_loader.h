#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "config/row.h"
#include "config/row_view.h"
#include "engine/core/object.h"
#include "engine/core/pointers.h"

// The loader of a configuration table. The getters of the registries give it, loaded:
//
//   #include "config/xlsx/hero_config.h"
//   for (HeroConfigRow hero : Xlsx::HeroConfig()) …
//   if (HeroConfigRow hero = Xlsx::HeroConfig().Get(id)) … hero.Skin() …
//
//   #include "config/xlsx_fixed_point/hero_config.h"                          numbers as Fp, for battles
//   Ref<HeroConfigFixedPointWrap> hero = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(id);
//
// Messages inside a row have headers of their own: hero.RenderConf() needs "config/xlsx/render_config.h".
//
// A table's file is a plain run of records: a signed 32-bit little-endian length, then that many bytes of one
// encoded row.

namespace zarn::XlsxReader {

// How a look-up reports that there is no such row.
enum class ErrType : int32_t { Silent = 0, Info = 1, Warning = 2, Error = 3, Exception = 4 };

struct TableSchema;

// A number or a text. Keys have one to three of them.
using KeyPart = std::variant<int64_t, std::string_view>;

// Finds rows by key; each combination of key types has its own kind.
class KeyIndex {
 public:
  virtual ~KeyIndex() = default;
  // For callers who don't know the types. ArgumentError for a key that can't be one.
  virtual int FindParts(std::span<const KeyPart> key) const = 0;
};

class XlsxLoaderBase : public Object {
 public:
  ~XlsxLoaderBase() override;

  // Reads a whole table file and makes it the loader's content, or throws and changes nothing.
  void Load(std::string_view stream);
  void Clear();
  // Simple name of the type that the loader hands out; the table's file is named after it.
  std::string_view TargetType() const;
  int Count() const { return static_cast<int>(content.messages.size()); }
  std::vector<std::string_view> KeyNames() const;

  // For indices that are known to be right.
  const google::protobuf::Message& MessageAt(int index) const { return *content.messages[index]; }
  // The row's number, or -1 after the miss is reported.
  int FindRow(std::span<const KeyPart> key, ErrType eType) const;

 protected:
  explicit XlsxLoaderBase(const TableSchema& schema) : schema(schema) {}

  const google::protobuf::Message& EmptyRow() const;
  // Views are made when they are first asked for, and stay. Those that are found by key are others than
  // those of the list.
  enum class FoundBy { Position, Key };
  Object* ViewAt(int index, FoundBy foundBy) const {
    const Ref<Object>& view = content.views[static_cast<int>(foundBy)][index];
    return view ? view.Get() : AddView(index, foundBy);
  }

  // FindRow for those who know the types of the key.
  template <class... Parts> int FindIndex(ErrType eType, Parts... key) const;

  const TableSchema& schema;

 private:
  friend class XlsxLoaderCenter;
  bool Reload(const std::string* bytes);
  Object* AddView(int index, FoundBy foundBy) const;
  static void NotFound(const std::string& msg, ErrType type);
  void ReportMiss(std::span<const KeyPart> key, ErrType type) const;

  struct Content {
    std::shared_ptr<void> memory;  // holds all messages
    std::vector<google::protobuf::Message*> messages;
    std::unique_ptr<KeyIndex> index;
    mutable std::vector<Ref<Object>> views[2];  // by FoundBy; empty for plain tables
  };
  Content content;
};

// T is what the rows are read through: a Row of a plain table, a RowView of a fixed-point one.
template <class T> class XlsxLoader : public XlsxLoaderBase {
  static constexpr bool isView = std::is_base_of_v<Object, T>;

 public:
  using Item = std::conditional_t<isView, Ref<T>, T>;

  // The rows in the order of the file.
  const XlsxLoader& All() const { return *this; }
  // None at or behind the end.
  Item operator[](int index) const {
    if (index < 0) ThrowIndex(index, Count());
    return index < Count() ? ItemAt(index, FoundBy::Position) : Item();
  }
  // The only row of a parameter table; one of default values when the table is missing.
  Item First() const {
    if (Count() > 0) return (*this)[0];
    if constexpr (isView) return T::Create();
    else return T(EmptyRow());
  }
  ListIterator<XlsxLoader> begin() const { return {*this, 0}; }
  ListIterator<XlsxLoader> end() const { return {*this, Count()}; }

 protected:
  using XlsxLoaderBase::XlsxLoaderBase;

  template <class... Parts> Item Find(ErrType eType, Parts... key) const {
    int index = this->template FindIndex<Parts...>(eType, key...);
    return index < 0 ? Item() : ItemAt(index, FoundBy::Key);
  }

 private:
  Item ItemAt(int index, FoundBy foundBy) const {
    if constexpr (isView) return Ref<T>(static_cast<T*>(ViewAt(index, foundBy)));
    else return T(MessageAt(index));
  }
};

}  // namespace zarn::XlsxReader
