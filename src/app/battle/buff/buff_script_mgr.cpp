#include "app/battle/buff/buff_script_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

OrderedMap<std::string, BuffFunc>& BuffFuncsJs::AllFuncs() { ThrowNotBuilt("BuffFuncsJs.AllFuncs"); }
void BuffScriptMgr::CallWithParams(Ptr<Buff>, const std::string&, Ptr<ParamSet>, const Any&) {
  NOT_BUILT("BuffScriptMgr.CallWithParams");
}

}  // namespace zarn
