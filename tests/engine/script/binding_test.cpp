/*
 * Exercises the bridge between scripts, run by JavaScriptCore, and native sample types: members,
 * overloads, conversions, errors, events, delegates, tasks, and the identity and lifetime of
 * objects. Scripts and native code work on one hero, so that what one side writes can be read on
 * the other. Large tables pair a script with the text it must yield. The lifetime tests depend on
 * the order of their steps: an owner lets go, Collect runs the collector, and Tick finishes what a
 * collection leaves behind.
 */
#include <chrono>
#include <thread>

#include "engine/script/samples.h"
#include "engine/script/script_context.h"
#include "engine/script_bench.h"

namespace zarn {
namespace {

using namespace Moxa::Samples;

// Every test starts with the globals S, hero and errorOf. Globals stay between calls of Eval, so a
// test can spread its work over several scripts and look at native state in between.
class BindingTest : public ScriptTest {
 protected:
  // errorOf yields 'none' when nothing is thrown, so a call that wrongly succeeds shows up as a
  // different text.
  BindingTest() {
    Eval(
        "var S = CS.Moxa.Samples, hero = new S.Hero();"
        "function errorOf(call) { try { call(); return 'none' } catch (error) { return error.name + ': ' + error.message } "
        "}");
  }
  // The reference points to the very object the script holds, not to a copy, and is good only as
  // long as that object lives.
  Hero& GetHero() { return *Eval<Ptr<Hero>>("hero"); }
};

// What a script writes as an expression, and what String(…) makes of it.
TEST_F(BindingTest, Members) {
  // The cases run in order on one hero and build on each other: set_Item(0, 6) yields "6,5" only
  // because the case before stored [4, 5]. Likewise Heal(2) goes from 1 to 5 and Heal(2,
  // undefined) from 5 to 9, the same step of 4, so undefined stands for the default. Out arguments
  // follow the return value in an array: for 'abc' that is true, the length 3 and 2 to the power
  // of 60.
  const std::pair<const char*, const char*> cases[] = {
      {"(hero.level = 7, hero.level)", "7"},
      {"hero.size", "0.5"},
      {"(hero.Power = 4, hero.Power)", "4"},
      {"S.Hero.Max + S.Hero.Double(4)", "107"},
      {"(S.Hero.born = 3, S.Hero.born)", "3"},
      // Overloads, defaults, out arguments, indexers.
      {"hero.Take(1)", "int"},
      {"hero.Take('a')", "text"},
      {"hero.Take(new S.Sword())", "item"},
      {"hero.Take([1, 2])", "list"},
      {"hero.Take(1, 2)", "two"},
      {"(hero.level = 1, hero.Heal(2))", "5"},
      {"hero.Heal(2, undefined)", "9"},
      {"hero.Heal(2, 1)", "11"},
      {"hero.TryGet('abc')", "true,3,1152921504606846976"},
      {"(() => { const place = new S.Point(); place.y = 2; return [hero.FindPlace(place), place.x, place.y] })()",
       "true,3,2"},
      {"(hero.levels = [4, 5], hero.get_Item(1))", "5"},
      {"(hero.set_Item(0, 6), hero.levels)", "6,5"},
      // Enumerations.
      {"(hero.mode = S.Mode.Run, hero.mode)", "5"},
      {"S.Mode[hero.mode]", "Run"},
      {"new S.Sword().edge === S.Sword.Edge.Sharp", "true"},
      // Classes: several bases, virtual methods, types as arguments.
      {"(() => { const sword = new S.Sword(); sword.Crack(); sword.count = 2; return [sword.cracks, sword.count, "
       "sword.Kind()] })()",
       "1,2,sword"},
      {"[new S.Sword() instanceof S.Item, new S.Item() instanceof S.Sword, {} instanceof S.Item]", "true,false,false"},
      {"hero.IsItem(S.Item)", "true"},
      {"hero.IsItem(S.Sword)", "false"},
      {"new S.Item('potion', 3).Worth(5)", "15"},
      {"S.ItemTools.Worth(new S.Item('potion', 3), 5)", "15"},
      {"String(hero) + typeof S.Nothing", "[object Hero]undefined"},
      // Records are copied in both directions.
      {"(() => { const p = hero.position; p.x = 5; return hero.position.x })()", "0"},
      {"(() => { const p = new S.Point(); p.x = 5; hero.position = p; p.x = 9; return hero.position.Length() })()", "5"},
      {"(() => { const p = new S.Point(); const q = hero.Echo(p); q.x = 5; return p.x })()", "0"},
      {"hero.mana + 1", "4"},
      {"`${hero.mana}`", "3"},
      {"(hero.mana = 0.5, Number(hero.mana))", "0.5"},
      // Lists and maps.
      {"(hero.levels = new Int16Array([1, -2]), hero.levels)", "1,-2"},
      {"(hero.bag = [new S.Item('a'), new S.Sword()], hero.bag.map(item => item.Kind()))", "item,sword"},
      {"(hero.counts = {a: 1, b: 2}, [...hero.counts].join(';'))", "a,1;b,2"},
      {"(hero.titles = new Map([[3, 'x']]), hero.titles.get(3))", "x"},
      {"(hero.bytes = new Uint8Array([1, 2, 255]).subarray(1), [...new Uint8Array(hero.bytes)])", "2,255"},
      {"hero.bytes instanceof ArrayBuffer", "true"},
      {"hero.Sum(new Uint8Array([1, 2]).buffer)", "3"},
      {"(hero.json = {a: [1, null], b: 'x'}, JSON.stringify(hero.json))", R"({"a":[1,null],"b":"x"})"},
      // Texts.
      {"hero.Echo('a\\0b \\u00e4 \\u{1F600}') === 'a\\0b \\u00e4 \\u{1F600}'", "true"},
      {"hero.Echo('')", ""},
      {"hero.Echo('\\ud83d').length", "1"},
      // What native code only passes on comes back as itself.
      {"[{}, [], () => 1, hero, new Map(), S.Item].every(value => hero.Echo(value) === value)", "true"},
      {"[null, undefined].map(value => hero.Echo(value))", ","},
  };
  // Expectations don't end the loop, and the script is printed with a failure, so one run shows
  // each broken case.
  for (const auto& [script, expected] : cases) EXPECT_EQ(Text(script), expected) << script;
}

TEST_F(BindingTest, Mistakes) {
  // Whole messages are compared, as script authors will read them. (0, hero.Add) and the
  // destructured add lose the object they belong to. 1.5e10 is a whole number but beyond 32 bits,
  // 2n ** 70n is beyond 64 bits, and ring contains itself, so it has no end as json.
  const std::pair<const char*, const char*> cases[] = {
      {"hero.Take(true)", "TypeError: Moxa.Samples.Hero has no Take that takes (true)"},
      {"hero.Add('a', 1)", "ConversionError: text \"a\" is no number"},
      {"hero.Add(1)", "ArgumentError: Add takes (int, int)"},
      {"(0, hero.Add)(1, 2)", "TypeError: Add needs an object"},
      {"hero.Add.call(5, 1, 2)", "TypeError: Add needs an object"},
      {"Object.getOwnPropertyDescriptor(S.Hero.prototype, 'level').get.call(5)", "TypeError: level needs an object"},
      {"S.Hero.prototype.level", "TypeError: level needs an object"},
      {"hero.Add.call(new S.Item(), 1, 2)", "TypeError: object Moxa.Samples.Item is no Moxa.Samples.Hero"},
      {"S.Hero.Max = 1", "TypeError: Max can only be read"},
      {"hero.level = 1.5e10", "ConversionError: double 15000000000 doesn't fit into 32 bits"},
      {"hero.id = 2n ** 70n", "OverflowError: 1180591620717411303424 doesn't fit into 64 bits"},
      {"hero.Fail('why')", "InvalidOperationError: why"},
      {"hero.onHit.add(1)", "TypeError: undefined is not an object (evaluating 'hero.onHit.add')"},
      {"const {add} = S.Hero.onAnyBorn; add(() => 1)", "Error: add and remove need an event"},
      {"new S.Item(1, 2, 3)", "TypeError: Moxa.Samples.Item has no constructor that takes (double 1, double 2, double 3)"},
      {"new S.Breakable()", "TypeError: Moxa.Samples.Breakable has no constructor that takes ()"},
      {"const ring = {}; ring.ring = ring; hero.json = ring", "ConversionError: object ScriptObject is no json"},
      {"S.Hero.onAnyBorn.add(null)", "ArgumentError: an event takes a function"},
      {"hero.position = null", "ConversionError: none can't become zarn::Moxa::Samples::Point"},
  };
  // The function body around each script accepts statements as well as expressions and keeps names
  // such as add and ring out of the global scope.
  for (const auto& [script, expected] : cases) EXPECT_EQ(Text("errorOf(() => { " + std::string(script) + " })"), expected);
}

TEST_F(BindingTest, AllTypesAreThere) {
  for (const Type* type : AllTypes()) {
    // Compares addresses: the path below CS must lead to the registered type itself.
    EXPECT_EQ(Eval<const Type*>("CS." + std::string(type->fullName)), type) << type->fullName;
  }
}

TEST_F(BindingTest, WholeNumbersOf64Bits) {
  Hero& hero = GetHero();
  // A double holds each whole number only up to 2 to the power of 53, so this one would lose its
  // last digit; 64-bit fields therefore arrive as bigint. The 32-bit color fits into a plain
  // number.
  hero.id = (int64_t{1} << 62) + 1;
  hero.seed = ~uint64_t{0};
  hero.color = ~uint32_t{0};
  EXPECT_EQ(Text("[typeof hero.id, hero.id, hero.seed, typeof hero.color, hero.color]"),
            "bigint,4611686018427387905,18446744073709551615,number,4294967295");
  // The n is needed, because JavaScript refuses to mix bigint and number in arithmetic.
  Eval("hero.id += 2n; hero.seed -= 1n");
  EXPECT_EQ(hero.id, (int64_t{1} << 62) + 3);
  EXPECT_EQ(hero.seed, ~uint64_t{0} - 1);
  // Plain numbers are accepted for 64-bit fields too.
  Eval("hero.id = -5; hero.seed = 6");
  EXPECT_EQ(hero.id, -5);
  EXPECT_EQ(hero.seed, 6u);
}

TEST_F(BindingTest, EventsGoToTheSameFunctionUntilItIsRemoved) {
  // listen is added twice and has to be called twice; adding isn't a matter of once or never.
  Eval(
      "var item = hero.item = new S.Item(), sum = 0;"
      "const listen = times => { sum += times }, other = times => { sum += 100 * times };"
      "item.onUsed.add(listen); item.onUsed.add(other); item.onUsed.add(listen)");
  // A collection between adding and raising must not cost the event its listeners.
  env.Collect();
  GetHero().item->Use(1);
  // 1 + 100 * 1 + 1, one term for each entry.
  EXPECT_EQ(Eval<int>("sum"), 102);
  // Each remove takes away one entry. The third finds none and does nothing, so Use(2) reaches
  // only the other listener: 102 + 200 = 302.
  Eval("item.onUsed.remove(listen); item.onUsed.remove(listen); item.onUsed.remove(listen); item.Use(2)");
  EXPECT_EQ(Eval<int>("sum"), 302);
  Eval("item.onUsed.remove(other); item.Use(2)");
  EXPECT_EQ(Eval<int>("sum"), 302);

  // This event is static and outlives the environment, so the test has to take its listener away
  // again. Count then proves that remove recognized the same function.
  Eval("const hear = name => { sum = name }; S.Hero.onAnyBorn.add(hear)");
  Hero::onAnyBorn.Raise("Ann");
  EXPECT_EQ(Eval<std::string>("sum"), "Ann");
  Eval("S.Hero.onAnyBorn.remove(hear)");
  EXPECT_EQ(Hero::onAnyBorn.Count(), 0u);
}

TEST_F(BindingTest, DelegatesGoBothWays) {
  Eval("hero.rule = x => x * 2; hero.ask = text => ({text})");
  EXPECT_EQ(GetHero().rule(4), 8);
  // 5 * 2 from the direct call and 6 * 2 by way of Apply.
  EXPECT_EQ(Text("hero.rule(5) + hero.Apply(6)"), "22");
  EXPECT_EQ(Text("hero.ask('a').text"), "a");
  // The other direction: a native function becomes callable from the script.
  GetHero().rule = [](double x) { return x + 1; };
  EXPECT_EQ(Text("hero.rule(5)"), "6");
  EXPECT_EQ(Text("(hero.rule = null, hero.rule)"), "null");
}

TEST_F(BindingTest, ObjectsKeepTheirIdentity) {
  // mark is a property that only the script object has, not the native item; it would be lost if a
  // later read made a new script object.
  Eval("hero.item = new S.Item(); hero.item.mark = 1; const seen = hero.item");
  env.Collect();
  // Objects keep one script object each, while a list is converted anew with every read and so
  // never equals itself.
  EXPECT_EQ(Text("[hero.item.mark, hero.item === seen, hero.bag === hero.bag]"), "1,true,false");
}

TEST_F(BindingTest, DestroyedObjectsFail) {
  Own<Item> owned = MakeOwn<Item>();
  GetHero().item = owned;
  Eval("const item = hero.item; item.onUsed.add(() => item)");
  EXPECT_EQ(Text("S.ItemTools.IsNull(item)"), "false");
  // Ends the item although the hero and the script still refer to it.
  owned = nullptr;
  EXPECT_EQ(Text("errorOf(() => item.count)"), "NullReferenceError: The object has been destroyed.");
  EXPECT_EQ(Text("errorOf(() => item.Use(1))"), "NullReferenceError: The object has been destroyed.");
  // The third place is empty because a reference to a destroyed object reads as null, and join
  // writes null as nothing.
  EXPECT_EQ(Text("[S.ItemTools.IsNull(item), S.ItemTools.IsNull(null), hero.item, item instanceof S.Item]"),
            "true,true,,false");
}

// A listener that mentions its object would keep both for good.
TEST_F(BindingTest, DestroyedObjectsAreFreedThoughScriptsHoldThem) {
  // The count is shared by the whole process, so only the difference to the start means something.
  const int before = Item::living;
  Own<Item> owned = MakeOwn<Item>();
  GetHero().item = owned;
  Eval("var item = hero.item; item.onUsed.add(() => item); hero.item = null");
  owned = nullptr;
  env.Collect();
  // The collection alone can't free the item, as the global variable and the listener still
  // mention it. Only the next Tick lets go of destroyed objects.
  EXPECT_EQ(Item::living, before + 1);
  env.Tick();
  EXPECT_EQ(Item::living, before);
}

TEST_F(BindingTest, DroppedObjectsAreFreed) {
  const int before = Item::living;
  Eval("var most = 0");
  for (int part = 0; part < 10; ++part) {  // one script alone would be stopped on a slow machine
    Eval("for (let i = 0; i < 1e5; i++) { new S.Item(); if (i % 1000 === 0) most = Math.max(most, S.Item.living) }");
  }
  // A million items were made in all. Staying below 300,000 shows that the collector runs by
  // itself in between, without a call of Collect.
  EXPECT_LT(Eval<int>("most"), 300'000);
  env.Collect();
  // A few may remain, because JavaScriptCore keeps whatever it seems to find on the stack.
  EXPECT_LT(Item::living, before + 100);
}

// The engine's collector goes on while native code runs, and may be about to free what a script let go of.
TEST_F(BindingTest, ObjectsKeepTheirIdentityWhileOthersCollect) {
  // These references keep the native items alive throughout; only their script objects come and
  // go.
  std::vector<Ref<Item>> items(64);
  for (Ref<Item>& item : items) item = MakeRef<Item>();
  const AnyFunction take = Eval<AnyFunction>("item => { globalThis.held = item }");
  const AnyFunction drop = Eval<AnyFunction>("item => { const isSame = held === item; held = null; return isSame }");
  const JSContextRef js = Eval<Ref<ScriptObject>>("({})")->Value().Context().Js();
  // Collects without pause on a second thread. The jthread asks for its end and joins when the
  // test leaves its scope, before the functions and items above are gone.
  std::jthread collector([js](const std::stop_token& stop) {
    while (!stop.stop_requested()) JSSynchronousGarbageCollectForDebugging(js);
  });
  int changed = 0;
  for (int i = 0; i < 10'000; ++i) {
    const Any item = items[static_cast<size_t>(i) % items.size()];
    // Waits of 0 to 90 microseconds shift the calls against the collector's phases, so that many
    // different overlaps are tried.
    const auto later = std::chrono::steady_clock::now() + std::chrono::microseconds(i % 10 * 10);
    while (std::chrono::steady_clock::now() < later) {
    }
    take(AnyList{item});
    // The item is passed in a second time and must arrive as the script object that held still
    // refers to.
    changed += !drop(AnyList{item}).ToBool();
  }
  EXPECT_EQ(changed, 0);
}

TEST_F(BindingTest, TasksArePromises) {
  Eval("var result; hero.Rest().then(value => { result = value })");
  // Completing the task from native code also runs the waiting promise jobs, so the result can be
  // read at once.
  GetHero().rest.SetResult(5);
  EXPECT_EQ(Text("result"), "5");

  Eval("hero.work = (async () => { await null; return 7 })()");
  // The await inside has already been worked off, as promise jobs run before Eval returns.
  EXPECT_EQ(GetHero().work.Result(), 7);
  Eval("hero.work = (async () => { throw new RangeError('far') })()");
  EXPECT_TRUE(GetHero().work.IsFailed());
  EXPECT_EQ(Describe(GetHero().work.Error()).substr(0, 28), "ScriptError: RangeError: far");

  // A settled task can't be settled again, so the next part needs a new one.
  GetHero().rest = {};
  Eval("hero.Rest().catch(error => { result = error.name })");
  GetHero().rest.SetCancelled();
  EXPECT_EQ(Text("result"), "CancelledError");
  GetHero().rest = {};
  // Cancelling crosses the border twice, first as a rejected promise and then back as a task, and
  // must arrive as cancelled rather than failed.
  Eval("hero.work = hero.Rest().then(() => 1)");
  GetHero().rest.SetCancelled();
  EXPECT_TRUE(GetHero().work.IsCancelled());
}

}  // namespace
}  // namespace zarn
