#include "config/messages.h"
#include "config/script_table.h"
#include "config/table_files.h"
#include "host/script_host.h"

namespace zarn {
namespace {

using XlsxReader::XlsxLoaderCenter;

TEST_F(ScriptHost, ScriptsReadTables) {
  const auto hero = ProtoExtension::FromJson("HeroConfig", R"({"id": 3, "skin": ["plain", "red"]})");
  Own<TableFiles> files = MakeOwn<TableFiles>();
  files->files = {{"HeroConfig", TableOf(*hero)}};
  XlsxLoaderCenter::Initialize(std::move(files));
  XlsxReader::ExposeTables();
  const Ptr<JsManager> manager = Start();
  EXPECT_EQ(manager->Env()->Eval<std::string>(R"(
      const heroes = CS.Xlsx.HeroConfig, hero = heroes.Get(3);
      [hero.Id + 1, hero.Skin[1], heroes.All.length, heroes.Get(4, 0) === null].join(' '))"),
            "4 red 1 true");
  EXPECT_EQ(manager->Env()->Eval<std::string>(R"(
      const change = new CS.orvane.zarn.ResourceChange();
      change.Item = new CS.orvane.zarn.Item();
      const text = CS.ProtoExtension.ToJson(change);
      [change.PayloadCase, change.ToString(), CS.ProtoExtension.FromJson('ResourceChange', text).Equals(change)].join(' '))"),
            R"(10 {"item":{}} true)");
  manager->Uninit();
  XlsxLoaderCenter::ForgetTables();
  XlsxLoaderCenter::Initialize(nullptr);
}

}  // namespace
}  // namespace zarn
