#include "engine/script_bench.h"
#include "framework/asset/assets.h"
#include "framework/locale/localization_manager.h"
#include "framework/text_hash.h"

namespace zarn::Moxa::Asset {
namespace {

// What scripts do with files, assets and texts goes the same ways as in the client.
class AssetScripts : public Assets {
 protected:
  ScriptEnv env{std::make_shared<MemoryLoader>()};
  std::string Text(const std::string& script) { return env.Eval<std::string>("String(" + script + ")", "test"); }
};

TEST_F(AssetScripts, UseFilesAssetsAndTexts) {
  const auto number = [](uint32_t value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
  Write("note", "Text", "do re mi");
  Write("box", "Template", R"({"transform": {"localPosition": [1, 0, 0]}})");
  Write("data/localization/localization_enu", "Text", number(CalculateHash("菜单")) + number(4) + "Menu");
  manifest.Add(Guid::OfPath("note"), "note");
  Start();
  env.Eval(R"(
      var {AssetManagerBase: Files, AssetHelper} = CS.Moxa.Asset, assets = Files.Instance, told = [], calls = [];
      var owner = assets, tell = asset => told.push(asset ? asset.name : 'none'), take = () => told.splice(0).join();
      var bytes = buffer => buffer && [...new Uint8Array(buffer)].join();
      var path = Files.GetWritablePath('own/file'), {LocalizationManager} = CS.Localization)",
           "test");
  const std::pair<const char*, const char*> cases[] = {
      // Files
      {"(Files.WriteBytes(path, new Uint8Array([1, 2, 200]), 77), bytes(Files.ReadBytes(path, 77)))", "1,2,200"},
      {"(Files.WriteString(path, 'ä😀', 0xFFFFFFFF), Files.ReadString(path, 0xFFFFFFFF))", "ä😀"},
      {"Files.ReadString(path, 5) !== 'ä😀'", "true"},
      {"Files.ReadBytes(path + '2', 77) ?? 'none'", "none"},
      {"bytes(Files.DecodeBytes(Files.EncodeBytes(new Uint8Array([7, 8]), 3), 3))", "7,8"},
      {"bytes(Files.FastObfuscateBytes(new Uint8Array([0, 0, 0, 0, 0]), 0x04030201, 0, -1)[0])", "1,2,3,4,2"},
      {"bytes(Files.ObfuscateBytes(new Uint8Array([0, 0, 0, 0, 0]), 0x04030201, 4, 5)[0])", "0,0,0,0,1"},
      // Assets
      {"(assets.LoadAsset('note', owner, tell), assets.LoadAsset('nowhere', owner, tell), take())", "note,none"},
      {"(assets.LoadAsset(CS.TextAsset, 'note', owner, tell, CS.Moxa.Asset.AssetLogType.None), take())", "note"},
      {"assets.LoadAsset(CS.GameObject, 'note', owner) ?? 'none'", "none"},
      {"assets.LoadSubAsset('note', 'NOTE', owner).text", "do re mi"},
      {"assets.LoadAsset(new CS.Moxa.Core.AssetReference('note'), owner).name", "note"},
      {"assets.LoadAssetByGUID(CS.TextAsset, CS.Moxa.Asset.Guid.OfPath('Note'), '', owner).name", "note"},
      {"assets.GetString('note') + bytes(assets.GetBytes('note')).length", "do re mi29"},
      {"assets.GetText('nowhere', text => told.push(text ?? 'none')) ?? take()", "none"},
      {"assets.InstantiatePrefab('box', null, tell).transform.position.x + take()", "1box"},
      {"assets.InstantiatePrefab('box', null, null, new CS.Vector3(3, 4, 0)).transform.position.y", "4"},
      {"assets.AppVersion + ' ' + assets.PatchVersion + ' ' + assets.FullVersion", "1.2 0 1.2.0"},
      // Texts
      {"(() => { const s = new CS.Moxa.Locale.LocaleSettings(); const old = s.Language; s.Language = 'enu';"
       " LocalizationManager.Initialize(s); return old + LocalizationManager.Instance.GetString('菜单') })()",
       "chsMenu"},
      {"LocalizationManager.Instance.GetString(LocalizationManager.CalculateTagHash('菜单'))", "Menu,true"},
      {"LocalizationManager.Instance.GetString(5)", ",false"},
      {"LocalizationManager.Instance.IsExist('菜单')", "true"}};
  for (const auto& [script, expected] : cases) {
    try {
      EXPECT_EQ(Text(script), expected) << script;
    } catch (const Error& error) {
      ADD_FAILURE() << script << ": " << error.what();
    }
  }
  Localization::LocalizationManager::SetSettings(nullptr);
}

}  // namespace
}  // namespace zarn::Moxa::Asset
