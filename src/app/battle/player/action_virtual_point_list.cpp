#include "app/battle/player/action_virtual_point_list.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActionVirtualPointList::Allocate(int32_t) { NOT_BUILT("ActionVirtualPointList.Allocate"); }
void ActionVirtualPointList::PosGrid(Fp, Fp, Fp, Fp, int32_t, int32_t) {
  NOT_BUILT("ActionVirtualPointList.PosGrid");
}
void ActionVirtualPointList::PosScatter(Fp, Fp, Fp, Fp) { NOT_BUILT("ActionVirtualPointList.PosScatter"); }
void ActionVirtualPointList::PosNoiseAdd(Fp, Fp) { NOT_BUILT("ActionVirtualPointList.PosNoiseAdd"); }
void ActionVirtualPointList::PosRelax(Fp, Fp, int32_t) { NOT_BUILT("ActionVirtualPointList.PosRelax"); }
void ActionVirtualPointList::Shuffle() { NOT_BUILT("ActionVirtualPointList.Shuffle"); }

}  // namespace zarn
