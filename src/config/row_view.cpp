/*
 * Throws NotImplementedError with FpConverter's message, for the setters that views refuse.
 */
#include "config/row_view.h"

#include "config/fp_converter.h"
#include "engine/core/error.h"

namespace zarn::XlsxReader {

void RefuseSetter() { throw NotImplementedError(FpConverter::NotImplementedErrorMsg); }

}  // namespace zarn::XlsxReader
