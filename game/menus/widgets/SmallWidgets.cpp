/*
 * Small independent components that react to the loading state, the input device and the focus.
 * InputDeviceVisibility and FocusFrame poll their state in every update instead of listening to
 * events, so they follow a change by the next update. SetDefaultObject runs a task across several
 * frames, while the others act once, when created or started.
 */
#include "game/menus/widgets/SmallWidgets.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiRect.h"
#include "game/assets/startup/LoadingScreen.h"
#include "game/settings/controls/Controlls.h"

namespace Ui::Common
{

namespace
{

const engine::Registration<AtTopWithTouch> AT_TOP_WITH_TOUCH("AtTopWithTouch");
const engine::Registration<AutoRotate> AUTO_ROTATE("AutoRotate");
const engine::Registration<HideLoadingScreen> HIDE_LOADING_SCREEN("HideLoadingScreen");
const engine::Registration<InputDeviceVisibility> INPUT_DEVICE_VISIBILITY("InputDeviceVisibility");
const engine::Registration<FocusFrame> FOCUS_FRAME("FocusFrame");
const engine::Registration<SetDefaultObject> SET_DEFAULT_OBJECT("SetDefaultObject");

} // namespace

void HideLoadingScreen::HandleStarted()
{
	// Without a loading screen there is nothing to report, and the scene simply starts.
	if (auto* screen = LoadingScreen::Instance())
	{
		screen->SceneLoadLocalDone("SecondLoading");
	}
}

void AtTopWithTouch::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Below", &AtTopWithTouch::m_Below);
}

void AtTopWithTouch::HandleCreated()
{
	if (engine::Device::IsMobile())
	{
		constexpr engine::Vector2 TOP{0.5f, 1.0f};
		engine::UiRect& place = engine::UiRect::Get(Holder());
		place.SetAnchors(TOP, TOP);
		place.SetPivot(TOP);
		// Anchors and pivot are both at the middle of the top edge, so the position is the
		// distance between these two points. Y points up, hence the minus: an m_Below of 20 puts
		// the element's upper edge 20 units below the parent's.
		place.SetAnchoredPosition({0.0f, -m_Below});
	}
}

void InputDeviceVisibility::HandleUpdate()
{
	const bool usesGamepad = Settings::Controlls::UsesGamepad();
	const bool usesTouch = Settings::Controlls::UsesTouch();
	const auto show = [](const std::vector<engine::Ref<engine::SceneObject>>& inParts, bool inIsShown) {
		for (const engine::Ref<engine::SceneObject>& part : inParts)
		{
			part->SetActive(inIsShown);
		}
	};
	// Mouse and keyboard have no query of their own here: they count as in use when neither of the
	// others is. The calls run in a fixed order, so an object in several lists ends up as the last
	// of them says. With a gamepad in use, an object in both ForGamepad and ForTouch is switched
	// on and then off again.
	show(ForMouse, !usesGamepad && !usesTouch);
	show(ForGamepad, usesGamepad);
	show(UnlessGamepad, !usesGamepad);
	show(ForTouch, usesTouch);
	show(UnlessTouch, !usesTouch);
}

void InputDeviceVisibility::Describe(engine::TypeDescription& outType)
{
	outType.Field("ForMouse", &InputDeviceVisibility::ForMouse);
	outType.Field("ForGamepad", &InputDeviceVisibility::ForGamepad);
	outType.Field("UnlessGamepad", &InputDeviceVisibility::UnlessGamepad);
	outType.Field("ForTouch", &InputDeviceVisibility::ForTouch);
	outType.Field("UnlessTouch", &InputDeviceVisibility::UnlessTouch);
}

void FocusFrame::HandleUpdate()
{
	constexpr float MARGIN = 3.0f; // the width of the lines
	const bool isWanted =
	    engine::EventSystem::ShowsSelection() && !engine::Input::IsCursorLocked() && !LoadingScreen::IsShown();
	const engine::SceneObject* selected = isWanted ? engine::EventSystem::Selected() : nullptr;
	const auto* element = selected != nullptr ? selected->GetComponent<engine::Selectable>() : nullptr;
	// The frame also disappears when the selected element stops being usable while it keeps the
	// focus.
	const bool isSeen = element != nullptr && element->CanInteract() && element->IsClickable();
	m_Frame->Holder().SetActive(isSeen);
	if (isSeen)
	{
		const engine::Rect area = element->ScreenArea();
		const float scale = GetComponent<engine::Canvas>()->ScaleFactor();
		// Dividing by the scale factor converts screen units to canvas units, and the margin is
		// then added on each side. At scale 2, an element at X 100 with width 200 gets a frame at
		// 50 - 3 = 47 with width 100 + 6 = 106.
		m_Frame->SetAnchoredPosition({area.X / scale - MARGIN, area.Y / scale - MARGIN});
		m_Frame->SetSize({area.Width / scale + 2.0f * MARGIN, area.Height / scale + 2.0f * MARGIN});
	}
}

void FocusFrame::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Frame", &FocusFrame::m_Frame);
}

void SetDefaultObject::HandleEnabled()
{
	StartTask(SelectLater());
}

engine::Task SetDefaultObject::SelectLater()
{
	constexpr double UNTIL_THERE = 1.0;
	// The focus at the start is the reference for noticing a move. If it changes after 0.3
	// seconds, the loop ends then; otherwise it runs for the full second.
	const engine::Ref<engine::SceneObject> before = engine::EventSystem::Selected();
	const double begin = engine::Time::Now();
	// Waits until the screen has appeared. If an impatient player moves the focus earlier, takes it immediately.
	while (engine::Time::Now() - begin < UNTIL_THERE && engine::EventSystem::Selected() == before.Get())
	{
		co_await engine::NextFrame();
	}
	engine::EventSystem::Select(&Holder());
}

} // namespace Ui::Common

void AutoRotate::HandleStarted()
{
	// The loop count of -1 repeats the turn without end, each time from the starting angle.
	engine::Tween::TurnBy(Holder(), {0.0f, 0.0f, -360.0f}, 3.0)
	    .SetEase(engine::Ease::Linear)
	    .SetLoops(-1, engine::TweenLoop::Restart);
}
