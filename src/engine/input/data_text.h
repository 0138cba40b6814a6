#pragma once

#include <string>

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"

// The texts in which maps, calibrations and behaviours are kept from one run to the next.
namespace zarn::Plexin {

template <class T> std::string WriteText(const T& record) { return DataWriter().Write(record).Write(); }

// False, and the record stays as it is, when the text can't be read whole.
template <class T> bool ReadText(const std::string& text, T& record) {
  T read;
  DataReader reader("stored input");
  try {
    const Json data = Json::Parse(text);
    if (!data.IsObject()) return false;
    reader.Fill(read, data);
  } catch (const JsonError&) {
    return false;
  }
  if (!reader.Problems().empty()) return false;
  record = std::move(read);
  return true;
}

}  // namespace zarn::Plexin
