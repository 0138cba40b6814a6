#include "app/ui/widgets/prompter.h"

namespace zarn::Moxa::UI {

void Prompter::InitPrompter(int32_t type, const std::string& json) {
  m_type = type;
  m_json = json;
}

void Prompter::ClearPrompter() { InitPrompter(0, ""); }
void Prompter::ManuallyShowPrompt() {}
void Prompter::ManuallyClose() {}
void Prompter::OnSubmit(UIEvent&) {}

}  // namespace zarn::Moxa::UI
