#include <gtest/gtest.h>

#include "app/cinema/plot/subtitle_lines.h"
#include "config/xlsx.h"
