#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/format.h"
#include "fixed/fp_vector.h"

namespace zarn {
namespace {

TEST(FixedLink, NumbersThrowOurErrorsAndTakeFormatCodes) {
  EXPECT_THROW(Fp::Convert("ten"), InvalidCastError);
  EXPECT_THROW(Fp::Convert("9999999999"), OverflowError);
  EXPECT_THROW(Fp::Log2(0), ArgumentOutOfRangeError);
  EXPECT_EQ(Fp(2.5).ToString("F0"), "3");
  EXPECT_EQ(Format("{0:F1}", Fp::NegInf), "-2147483648.0(-Inf)");
}

}  // namespace
}  // namespace zarn
