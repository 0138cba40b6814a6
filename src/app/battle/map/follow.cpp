#include "app/battle/map/follow.h"

namespace zarn {

void Follow::AutoBind(bool) {}
void Follow::CheckLogic() {}
void Follow::LogicUpdate() {}
void Follow::ForceUpdateTranslationOffset() {}
bool Follow::IsLightObj() const { return false; }

}  // namespace zarn
