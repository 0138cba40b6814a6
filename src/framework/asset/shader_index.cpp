/*
 * Finds a shader's path by its name for the asset manager, and draws the listed variants once so
 * that they are ready early. WarmUpAllShader starts WarmupAsyncV2, which parses the list text into
 * variants by path, loads the indexed shaders one after another and hands each list to Warmup in
 * batches. The time that a batch took sets the size of the next through AdaptStep, and a short
 * wait between batches lets frames go on. The frame rate and vsync settings are changed for the
 * whole run and come back when the Warmup object ends.
 */
#include "framework/asset/shader_index.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/type.h"
#include "engine/core/wait.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::Asset {

// The pass may stand as a number or as a name: "1 GRAY_ON" and "SRPUnlit GRAY_ON" give the same
// variant.
ShaderVarientInfo::ShaderVarientInfo(std::string_view line) {
  const std::vector<std::string_view> parts = Split(line, " ");
  const std::optional<int32_t> number = ParseInt(parts[0]);
  passType =
      number ? static_cast<ShaderPassType>(*number) : ParseEnum<ShaderPassType>(parts[0]).value_or(ShaderPassType::Normal);
  Keywords.assign(parts.begin() + 1, parts.end());
}

std::string ShaderVarientInfo::ToString() const { return EnumName(passType) + " " + Join(Keywords, " "); }

// Only the sign counts: Copy against Normal gives 2, not 1. With equal passes and counts the
// keywords decide in the order in which they stand, so 0 means the same as ==.
int32_t ShaderVarientInfo::CompareTo(const ShaderVarientInfo& other) const {
  if (passType != other.passType) return static_cast<int32_t>(passType) - static_cast<int32_t>(other.passType);
  if (Keywords.size() != other.Keywords.size()) return Keywords.size() < other.Keywords.size() ? -1 : 1;
  return Keywords < other.Keywords ? -1 : Keywords == other.Keywords ? 0 : 1;
}

// Searches from the back, so the last entry wins when a name is there twice.
std::string ShaderIndex::GetShaderPath(const std::string& shaderName) const {
  const auto found =
      std::find_if(m_shaders.rbegin(), m_shaders.rend(), [&](const ShaderContext& s) { return s.m_name == shaderName; });
  return found == m_shaders.rend() ? "" : found->m_path;
}

ShaderIndex::Variants ShaderIndex::ParseVariantInfo(std::string_view rawString) {
  Variants variants;
  std::string key;
  std::vector<ShaderVarientInfo> list;  // variants before the first shader are the first one's
  const auto close = [&] {
    // The exchange leaves key and list empty for the next shader. Without a key nothing is taken,
    // and the list goes on growing.
    if (!key.empty()) variants.Add(std::exchange(key, {}), std::exchange(list, {}));
  };
  // Line ends behind the last line are cut first, or they would count as one more variant.
  for (std::string_view line : Split(TrimEnd(rawString, "\r\n"), "\n")) {
    line = TrimEnd(line, "\r");
    if (line.starts_with("s:")) {
      close();
      key = line.substr(2);
    } else if (!rawString.empty()) {
      list.emplace_back(line);
    }
  }
  close();
  return variants;
}

// Capacity is what fits into 33 ms at the speed of the last batch, and at least 2. 10 variants in
// 5 ms give 66, so a step of 10 doubles to 20; 40 in 132 ms give 10, so a step of 40 falls to 10
// at once.
int32_t ShaderIndex::AdaptStep(int32_t step, int32_t count, double milliseconds) {
  const double capacity = std::max(2.0, count / std::max(1.0, milliseconds) * 33);
  return capacity * 2 > step ? step * 2 : static_cast<int32_t>(capacity);
}

// While it lives, frames come as fast as they can.
class ShaderIndex::Warmup {
 public:
  explicit Warmup(Delegate<void(float)> onUpdate) : onUpdate(std::move(onUpdate)) {
    Screen::targetFrameRate = 999;
    Screen::vSyncCount = 0;
  }
  ~Warmup() {
    Screen::targetFrameRate = frameRate;
    Screen::vSyncCount = vSyncCount;
  }
  // A copy would put the settings back at its own end, while the first is still at work.
  Warmup(const Warmup&) = delete;

  // Returns the number of variants that are drawn.
  int32_t DrawBatch(const Ref<Shader>& shader, const std::vector<ShaderVarientInfo>& variants, size_t first) {
    const int64_t start = MachineClock::stopwatch();
    const size_t end = std::min(variants.size(), first + static_cast<size_t>(step));
    CommandBuffer commands("shader warmup");
    commands.SetTarget(target);
    for (size_t i = first; i < end; ++i) {
      // Each variant gets a material of its own, so that no keyword of the one before stays on.
      const auto material = MakeRef<Material>(shader);
      for (const std::string& keyword : variants[i].Keywords) {
        if (!keyword.empty()) material->EnableKeyword(keyword);
      }
      commands.DrawMesh(Mesh::FullScreen(), {}, material);
    }
    Graphics::Current()->Context().Execute(commands);
    // What was really drawn, which is less than step at the end of a list. It is at least 1 while
    // first lies within the list, so the caller's loop moves on.
    const auto count = static_cast<int32_t>(end - first);
    step = AdaptStep(step, count, static_cast<double>(MachineClock::stopwatch() - start) * 1000 / ticksPerSecond);
    done += count;
    Log(LogLevel::Info, "Shader", Format("Compile Shader V2 {0}/{1}", done, total));
    onUpdate(static_cast<float>(done) * 100 / static_cast<float>(total));
    return count;
  }

  int32_t total = 0, done = 0;

 private:
  // Read before the constructor's body overwrites them, since members are initialized first.
  const int frameRate = Screen::targetFrameRate, vSyncCount = Screen::vSyncCount;
  const Delegate<void(float)> onUpdate;
  const Ref<RenderTexture> target = MakeRef<RenderTexture>(32, 32);
  // Carried over from one shader to the next, so that the measured speed isn't lost.
  int32_t step = 10;
};

Task<> ShaderIndex::WarmupAsyncV2(Delegate<void(float)> onUpdate) {
  // Keeps the index alive across the waits.
  const Ref<ShaderIndex> self(this);
  const double start = FrameTime::RealTime();
  Log(LogLevel::Info, "Shader", "Start Shader Warmup");
  Warmup warmup(std::move(onUpdate));
  try {
    const auto assets = AssetManagerBase::Instance();
    const std::optional<std::string> text = assets ? assets->LoadRawText(ShaderVarientInfoPath) : std::nullopt;
    const Variants variants = ParseVariantInfo(text.value_or(""));
    // Counts listed variants of shaders that the index lacks or that don't load, too, so the
    // progress can end below 100 percent.
    for (const auto& [path, list] : variants) warmup.total += static_cast<int32_t>(list.size());
    for (size_t i = 0; i < self->m_shaders.size() && Graphics::Current() != nullptr; ++i) {
      const std::string path = self->m_shaders[i].m_path;
      // The list has its paths in small letters, the index need not; the asset is loaded by the
      // path as it stands.
      const std::vector<ShaderVarientInfo>* list = variants.Find(ToLower(path));
      const Ref<Shader> shader(AssetHelper::LoadAsset<Shader>(path, self));
      try {
        for (size_t next = 0; shader && list != nullptr && next < list->size();) {
          next += static_cast<size_t>(warmup.DrawBatch(shader, *list, next));
          co_await Delay(1);
        }
      } catch (const CancelledError&) {  // the game begins anew, and warms up again
        AssetHelper::ReleaseAsset(shader, self);
        co_return;
      } catch (const Error&) {
        // One shader's error costs only the rest of its own variants: it is released below, and
        // the next one follows.
        Debug::LogTool::LogException("Shader", std::current_exception());
      }
      AssetHelper::ReleaseAsset(shader, self);
    }
    Log(LogLevel::Info, "Shader",
        Format("End Shader Warmup. Total:{0}, cost: {1:N2}s", warmup.done, FrameTime::RealTime() - start));
  } catch (const Error&) {
    Log(LogLevel::Error, "Shader", "Shader warmup fialed. " + DescribeCurrentError());
  }
}

// ---- What the asset manager does with it

Ptr<Shader> AssetManagerBase::FindShader(const std::string& shaderName) {
  return Instance() ? Instance()->FindShaderImpl(shaderName) : nullptr;
}

Ptr<Shader> AssetManagerBase::FindShaderImpl(const std::string& shaderName) {
  // An empty path stands for both a missing index and an unknown name.
  const std::string path = m_shaderIndex ? m_shaderIndex->GetShaderPath(shaderName) : "";
  return path.empty() ? nullptr : LoadAsset<Shader>(path, this);
}

void AssetManagerBase::WarmUpAllShader(Ptr<Label> text, const std::string& original, Delegate<void()> onFinished) {
  constexpr double patience = 2;  // before the player is told
  const double start = FrameTime::RealTime();
  if (!m_shaderIndex) return onFinished();
  m_shaderIndex
      ->WarmupAsyncV2([=](float percent) {
        // The percentage is formatted first and then put into the player's text: 1 of 3 variants
        // turns "Loading {0}%" into "Loading 33.3%".
        if (text && FrameTime::RealTime() - start > patience) text->SetText(Format(original, Format("{0:N1}", percent)));
      })
      .Then([onFinished](const Task<>&) { onFinished(); });
}

}  // namespace zarn::Moxa::Asset
