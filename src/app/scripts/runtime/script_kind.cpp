/*
 * Lets a class of script objects behave by a row of data. OnCreate finds the row by the name of
 * the class, later turns of life each run one list of steps from it, and EventCall and
 * GetSpecFuncMap use its functions. JoinScriptKinds has to run over the finished table before a
 * row has the functions of its next.
 */
#include "app/scripts/runtime/script_kind.h"

#include "app/scripts/runtime/actor_js_kind.h"
#include "engine/core/text.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

void TraceId(int id) {
  if (id != 0 && FSPDebuger::EnableLogTrackInternal) FSPDebuger::LogTrack(id, {});
}

void RunSteps(ActorJs_kind& script, const std::vector<Step>& steps, int traceId) {
  TraceId(traceId);
  // Holds a reference for the whole run, so a step that makes others let go of the script can't
  // destroy it under the loop.
  const Ref<ActorJs_kind> self(&script);
  for (const Step& step : steps) {
    if (!step(script)) return;
  }
}

void Append(std::vector<Step>& steps, const std::vector<Step>& more) { steps.insert(steps.end(), more.begin(), more.end()); }

}  // namespace

// Steps go behind those already there, so an earlier false also stops the added ones. The part's
// trace, next and unknown are not taken over.
ScriptKind& ScriptKind::operator+=(const ScriptKind& part) {
  Append(born, part.born);
  Append(ready, part.ready);
  Append(dead, part.dead);
  Append(gone, part.gone);
  for (const auto& [name, function] : part.functions.map) functions.map.Add(name, function);
  return *this;
}

ScriptKind Twin(const ScriptKind& of, ScriptKind::Trace trace) {
  ScriptKind twin = of;
  twin.trace = trace;
  return twin;
}

ScriptKinds& AllScriptKinds() {
  static ScriptKinds kinds;
  return kinds;
}

void JoinScriptKinds() {
  for (auto& [name, kind] : AllScriptKinds()) {
    if (kind.next == nullptr) continue;
    // Takes what the next row holds at this moment: in a chain a, b, c, a gets c's functions only
    // if b was joined before it. Where both have a name, try_emplace leaves the row's own function
    // in place.
    for (const auto& [function, body] : AllScriptKinds().at(kind.next).functions.map) {
      kind.functions.map.try_emplace(function, body);
    }
  }
}

const ActorFuncMap* ActorJs_kind::GetSpecFuncMap() { return kind ? &kind->functions.map : nullptr; }

void ActorJs_kind::OnCreate() {
  // ActorJs_gss looks for gss. A class without a row keeps a null kind, and its turns then run no
  // steps.
  if (kind == nullptr)
    kind = AllScriptKinds().Find(Replace(TypeOf(static_cast<const Object&>(*this))->Name(), "ActorJs_", ""));
  ActorJs_base::OnCreate();
  Renew();
}

void ActorJs_kind::OnBorn() {
  if (kind) RunSteps(*this, kind->born, kind->trace.born);
}
void ActorJs_kind::OnCreateByBattleOK() {
  if (kind) RunSteps(*this, kind->ready, kind->trace.ready);
}
void ActorJs_kind::OnHPZero() {
  if (kind) RunSteps(*this, kind->dead, kind->trace.dead);
}
void ActorJs_kind::OnDestroy() {
  if (kind) RunSteps(*this, kind->gone, kind->trace.gone);
  // Runs even when a step of gone said false, which only ends RunSteps.
  ActorJs_base::OnDestroy();
}

bool ActorJs_kind::EventCall(const std::string& funcName, const std::string& paramsValue, const Any& obj) {
  const bool isKnown = (kind && kind->functions.map.Find(funcName)) || ActorFuncsJs::AllFuncs().Find(funcName);
  if (!isKnown && kind && kind->unknown) return *kind->unknown;
  return ActorJs_base::EventCall(funcName, paramsValue, obj);
}

}  // namespace zarn
