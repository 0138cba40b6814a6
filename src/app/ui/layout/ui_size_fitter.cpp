#include "app/ui/layout/ui_size_fitter.h"

namespace zarn::Moxa::UI {

void UISizeFitter::SetDirty() {}

}  // namespace zarn::Moxa::UI
