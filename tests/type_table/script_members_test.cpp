/*
 * Looks at the type table from the side of scripts. Two tests walk AllTypes, so a type that joins
 * the table is covered without a change here: one looks for supported members under their names,
 * the other writes fields back to themselves. The third evaluates chosen expressions and compares
 * their text. They lean on kindOf and errorOf, which the constructor defines in the engine before
 * a test runs.
 */
#include "config/script_table.h"
#include "engine/bench.h"
#include "engine/script_bench.h"

// The whole type table as scripts reach it.

namespace zarn {
namespace {

class ScriptMembers : public ScriptTest {
 protected:
  ScriptMembers() {
    XlsxReader::ExposeTables();
    // kindOf climbs the chain of prototypes, so inherited members count. It reads the descriptor
    // and not the value, which runs no getter: a property with a getter has no own.value and is a
    // field. errorOf gives an empty text when nothing is thrown.
    Eval(R"(
        function kindOf(object, name) {
          for (; object; object = Object.getPrototypeOf(object)) {
            const own = Object.getOwnPropertyDescriptor(object, name);
            if (own) return typeof own.value === 'function' ? 'method' : 'field';
          }
          return 'nothing';
        }
        function errorOf(act) { try { act(); return ''; } catch (error) { return `${error.name}: ${error.message}`; } })");
  }

  Bench bench;
};

TEST_F(ScriptMembers, EachIsThereUnderItsName) {
  // Static members are looked up on the class itself, others on its prototype, so no object has to
  // be made.
  const auto kindOf = Eval<Delegate<std::string(const Type*, bool, std::string)>>(
      "(type, isStatic, name) => kindOf(isStatic ? type : type.prototype, name)");
  for (const Type* type : AllTypes()) {
    for (const Field& field : type->fields) {
      if (!field.type->IsSupported()) continue;
      EXPECT_EQ(kindOf(type, field.isStatic, std::string(field.name)), "field") << type->fullName << "." << field.name;
    }
    for (const Method& method : type->methods) {
      if (!method.IsSupported() || method.name.starts_with("[")) continue;
      EXPECT_EQ(kindOf(type, method.isStatic, std::string(method.name)), "method") << type->fullName << "." << method.name;
    }
  }
}

// Components need an object, and start what they do. Some others have no value until they belong to something.
TEST_F(ScriptMembers, FieldsTakeWhatTheyGive) {
  // Makes a new object for each field, so that what one assignment does to the object can't
  // disturb the next.
  const auto errorOf = Eval<Delegate<std::string(const Type*, std::string)>>(
      "(type, name) => errorOf(() => { const object = new type(); object[name] = object[name]; })");
  const Type& component = TypeOf<Component>();
  for (const Type* type : AllTypes()) {
    if (!type->CanCreate() || type->Is(component)) continue;
    for (const Field& field : type->fields) {
      // A record without an assign operation can't be replaced as a whole, so it is left out like
      // fields that are read-only or Owned.
      const Type* const part = field.type->kind == ValueType::Kind::Record ? field.type->Class() : nullptr;
      const bool isFixed = field.isReadOnly || field.type->kind == ValueType::Kind::Owned ||
                           (part != nullptr && part->operations.assign == nullptr);
      if (field.isStatic || isFixed || !field.type->IsSupported()) continue;
      const std::string error = errorOf(type, std::string(field.name));
      // Empty means that the value could be read and written back.
      EXPECT_TRUE(error.empty() || error.starts_with("NullReferenceError"))
          << type->fullName << "." << field.name << ": " << error;
    }
  }
}

// What a script writes as an expression, and what String(…) makes of it.
TEST_F(ScriptMembers, AnswerAsInNativeCode) {
  // String joins a list with commas, drops its brackets and writes null as nothing, so a list of
  // x= and null gives "x=,". In the case of LockStepManager each name gives the first letter of
  // its kind: seven methods, then three fields.
  const std::pair<const char*, const char*> cases[] = {
      {"(({Fp}) => [Fp.NAN, Fp.NaN.value === Fp.NAN])(CS.Detmath.FixedPoint)", "9223372036854775807,true"},
      {"new CS.GamePlay.ParamSet('a=1;b=2').GetI('b', 0)", "2"},
      {"(() => { const set = new CS.GamePlay.ParamSet('x=1'); set.Set('x', null); return [set.ToString(), set.Get('x')] "
       "})()",
       "x=,"},
      {"(() => { const hint = new CS.GamePlay.ParamSetTypeHint('k');"
       " hint.AddRequiredParam('a', '', 1).AddOptionalParam('b', '', 1);"
       " return [hint.RequierParams.length, hint.OptionalParams.length, hint.get_Item('b').Key, hint.get_Item('c')] })()",
       "1,1,b,"},
      {"(() => { const request = new CS.Moxa.Network.Rest.RestRequest('http://127.0.0.1/x', null, null);"
       " return [request.SetContentType(0).SetAccept(2) === request, request.ContentType, request.Accept] })()",
       "true,0,2"},
      {"(() => { const names = new CS.NameReplaceCategory(); names.AddItem('a', 'b'); names.AddItem('c', 'd');"
       " names.set_Item(0, ['a', 'e']); names.RemoveAt(1);"
       " return [names.Count, names.get_Item(0), [...names].length, names.TryReplace('a')] })()",
       "1,a,e,1,true,e"},
      {"new CS.CurvePart().GetVal(0)", "false,0"},
      {"(() => { const offset = new CS.Vector3(2, 0, 0); new CS.PerlinNoiseShaker().Update(offset, null, 0.5); return "
       "offset.x })()",
       "0"},
      {"['LoginRoom', 'OnNewHashErr', 'OnHashErr', 'OnFighterStatusChange', 'ParseFightExData', 'RecordHashCheckInfo', "
       "'OnReconnectFailedImpl', 'm_replay_frame_list', 'm_frameDic', 'm_accumilatedTime'].map(name => "
       "kindOf(CS.LockStepManager.prototype, name)[0]).join('')",
       "mmmmmmmfff"},
      {"(CS.ScenePvpBoss.InitFakeSinglePlayerFighterInfo(new Uint8Array([1])), "
       "CS.ScenePvpBoss.s_RunAsSinglePlayerFighterInfo."
       "UserData.byteLength)",
       "1"},
      {"['SetPlayer', 'SetPlayerAndRefresh'].map(name => kindOf(CS.BattleUIPotentialIconOrderList.prototype, name))",
       "method,method"},
  };
  for (const auto& [script, expected] : cases) EXPECT_EQ(Text(script), expected) << script;
}

}  // namespace
}  // namespace zarn
