/*
 * Checks that messages, native records without a common base class, are shared between native code
 * and scripts instead of copied. A hand-made type description tells the bridge how to create,
 * destroy, read and write a Letter; the test registers it and passes letters through a hero's
 * field.
 */
#include <array>

#include "engine/script/samples.h"
#include "engine/script_bench.h"

namespace zarn {
namespace {

// A message as their descriptors would put it into the type table.
struct Letter {
  // Starts at 1, so that adding 4 in the script gives 5.
  int pages = 1;
};

constexpr ValueType number = {.kind = ValueType::Kind::Int, .name = "int", .size = 4};
// Accessors get the record as an untyped pointer, so they may only be used with a Letter.
constexpr Field fields[] = {
    {.name = "Pages",
     .type = &number,
     .getter = [](const Field&, void* self) { return Any(static_cast<Letter*>(self)->pages); },
     .setter = [](const Field&, void* self, const Any& value) { static_cast<Letter*>(self)->pages = value.ToInt(); }}};
// Holds only pointers to the descriptions above, which therefore need static storage. create and
// destroy belong together as new and delete.
constinit const Type letterType = {.fullName = "mail.Letter",
                                   .room = "tests",
                                   .kind = Type::Kind::Message,
                                   .slot = &TypeSlot<Letter>::type,
                                   .fields = fields,
                                   .operations = {.create = []() -> void* { return new Letter; },
                                                  .destroy = [](void* letter) { delete static_cast<Letter*>(letter); }}};

TEST_F(ScriptTest, MessagesAreShared) {
  // Has to come before the first script that names CS.mail.Letter.
  RegisterTypes(std::array{&letterType});
  const auto letter = std::make_shared<Letter>();
  const Ref<Moxa::Samples::Hero> hero = MakeRef<Moxa::Samples::Hero>();
  hero->anything = AnyRecord{letter, &letterType};
  Eval<AnyFunction>("hero => { globalThis.hero = hero }")(AnyList{hero});
  Eval("hero.anything.Pages += 4");
  EXPECT_EQ(letter->pages, 5);
  EXPECT_EQ(Text("hero.anything === hero.anything"), "true");
  Eval("const mine = new CS.mail.Letter(); mine.Pages = 7; hero.anything = mine");
  EXPECT_EQ(static_cast<Letter*>(hero->anything.ToRecord().value.get())->pages, 7);
  // Storing the message shared it, so a later change through mine shows up in the hero too.
  EXPECT_EQ(Text("(mine.Pages = 8, hero.anything.Pages)"), "8");

  // Scripts may still hold an object that has ended when a message gets its place.
  Own<Moxa::Samples::Hero> other = MakeOwn<Moxa::Samples::Hero>();
  // Kept only as an address; nothing reads through it after the object has ended.
  Object* const place = other.Get();
  hero->anything = Ptr<Object>(place);
  Eval("var other = hero.anything");
  other = nullptr;
  // This shared_ptr owns the letter but points to the address of the ended object, as if the
  // memory had been used again. A lookup by address alone would return the old script object.
  hero->anything = AnyRecord{std::shared_ptr<void>(letter, place), &letterType};
  EXPECT_EQ(Text("hero.anything === other"), "false");
}

}  // namespace
}  // namespace zarn
