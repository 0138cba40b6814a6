#pragma once

#include "fixed/marks.h"
