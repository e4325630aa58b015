#include "unused/menus/settings/Tutorial.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/ui/UiManager.h"

#include <functional>
#include <utility>
#include <vector>

using engine::UiManager;

namespace NewMenus::MenuSettings
{

namespace
{
const engine::Registration<Tutorial> SETTINGS_TUTORIAL("Tutorial");
} // namespace

void Tutorial::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_HandAnimator", &Tutorial::m_HandAnimator);
	outType.Field("m_ElementsAnimator", &Tutorial::m_ElementsAnimator);
}

void Tutorial::HandleStarted()
{
	StartTask(Play());
}

engine::Task Tutorial::Play()
{
	const auto trigger = [](const engine::Ref<engine::Animator>& inAnimator, const char* inName) {
		return [inAnimator, inName] { inAnimator->SetTrigger(inName); };
	};
	const auto show = [](const char* inName) { return [inName] { UiManager::Show(inName); }; };
	const auto hide = [](const char* inName) { return [inName] { UiManager::Hide(inName); }; };
	const std::vector<std::pair<std::function<void()>, double>> steps = {
	    {show("TUTORIAL"), 2.5},
	    {show("MOVE_LOOK"), 3.0},
	    {hide("MOVE_LOOK"), 1.0},
	    {show("TAP_HOLD_TO_FIRE"), 1.0},
	    {trigger(m_HandAnimator, "tap"), 3.5},
	    {trigger(m_HandAnimator, "finger_out_of_screen"), 0.5},
	    {hide("TAP_HOLD_TO_FIRE"), 1.0},
	    {show("TUTORIAL_ELEMENTS"), 1.0},
	    {trigger(m_ElementsAnimator, "show_elements"), 10.0},
	    {hide("TUTORIAL_ELEMENTS"), 1.0},
	    {hide("TUTORIAL"), 1.0},
	};
	co_await engine::NextFrame();
	for (const auto& [action, seconds] : steps)
	{
		action();
		co_await engine::Seconds(seconds);
	}
	m_IsTutorialActive = false;
}

} // namespace NewMenus::MenuSettings
