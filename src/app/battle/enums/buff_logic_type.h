#pragma once

#include "app/battle/enums/buff.h"
