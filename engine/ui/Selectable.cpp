#include "engine/ui/Selectable.h"

#include "engine/core/Fields.h"
#include "engine/render/RunningList.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/InheritedState.h"
#include "engine/ui/UiRect.h"

#include <array>

namespace engine
{

namespace
{
const Registration<Button> BUTTON("Button");
RunningList<Selectable> g_RunningSelectables;
constexpr float DIMMED_ALPHA = 0.4f;
} // namespace

void StateColors::Describe(RecordDescription<StateColors>& outRecord)
{
	outRecord.Field("Normal", &StateColors::Normal);
	outRecord.Field("Highlighted", &StateColors::Highlighted);
	outRecord.Field("Pressed", &StateColors::Pressed);
	outRecord.Field("Disabled", &StateColors::Disabled);
	outRecord.Field("Multiplier", &StateColors::Multiplier);
	outRecord.Field("FadeSeconds", &StateColors::FadeSeconds);
}

void KeyDirections::Describe(RecordDescription<KeyDirections>& outRecord)
{
	outRecord.Field("Mode", &KeyDirections::Mode);
	outRecord.Field("Up", &KeyDirections::Up);
	outRecord.Field("Down", &KeyDirections::Down);
	outRecord.Field("Left", &KeyDirections::Left);
	outRecord.Field("Right", &KeyDirections::Right);
	outRecord.Field("IsBeginning", &KeyDirections::IsBeginning);
	outRecord.Field("IsWayOut", &KeyDirections::IsWayOut);
}

void Selectable::HandleEnabled()
{
	g_RunningSelectables.Add(*this);
	UpdateState(true);
}

void Selectable::HandleDisabled()
{
	g_RunningSelectables.Remove(*this);
	m_IsPressed = false;
	m_IsUnderPointer = false;
	if (IsSelected())
	{
		EventSystem::Select(nullptr);
	}
	UpdateState(true);
}

const std::vector<Selectable*>& Selectable::AllRunning()
{
	return g_RunningSelectables.All();
}

void Selectable::SetInteractable(bool inIsInteractable)
{
	if (m_IsInteractable != inIsInteractable)
	{
		m_IsInteractable = inIsInteractable;
		UpdateState();
	}
}

bool Selectable::CanInteract() const
{
	return m_IsInteractable && IsRunning() && InheritedState::IsInteractable(Holder()) &&
	       !InheritedState::IsClosing(Holder());
}

Rect Selectable::ScreenArea() const
{
	const Canvas* canvas = Canvas::Find(Holder());
	if (canvas == nullptr)
	{
		return {};
	}
	const std::array<Vector3, 4> corners = UiRect::Get(Holder()).WorldCorners();
	const Vector2 low = canvas->RootCanvas().WorldToScreen(corners[0]);
	const Vector2 high = canvas->RootCanvas().WorldToScreen(corners[2]);
	return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
}

bool Selectable::IsClickable() const
{
	const Rect screen{0.0f, 0.0f, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
	const Vector2 center = ScreenArea().Center();
	const SceneObject* hit = screen.Contains(center) ? EventSystem::FindAt(center) : nullptr;
	return hit != nullptr && hit->IsInSubtreeOf(Holder());
}

Graphic* Selectable::TargetGraphic() const
{
	return m_TargetGraphic ? m_TargetGraphic.Get() : GetComponent<Graphic>();
}

void Selectable::SetColors(const StateColors& inColors)
{
	m_Colors = inColors;
	UpdateState();
}

void Selectable::Select()
{
	EventSystem::Select(&Holder());
}

bool Selectable::IsSelected() const
{
	return EventSystem::Selected() == &Holder();
}

void Selectable::HandlePointerDown(const PointerEvent& inEvent)
{
	if (inEvent.Button == PointerButton::Left)
	{
		m_IsPressed = true;
		UpdateState();
	}
}

void Selectable::HandlePointerUp(const PointerEvent&)
{
	m_IsPressed = false;
	UpdateState();
}

void Selectable::HandlePointerEntered(const PointerEvent&)
{
	m_IsUnderPointer = true;
	UpdateState();
}

void Selectable::HandlePointerLeft(const PointerEvent&)
{
	m_IsUnderPointer = false;
	UpdateState();
}

void Selectable::UpdateState(bool inIsAtOnce)
{
	const double seconds = inIsAtOnce ? 0.0 : static_cast<double>(m_Colors.FadeSeconds);
	const bool isDisabled = !m_IsInteractable || !InheritedState::IsInteractable(Holder());
	if (m_Dimmed)
	{
		m_Dimmed->FadeAlpha(isDisabled ? DIMMED_ALPHA : 1.0f, seconds);
	}
	Graphic* graphic = TargetGraphic();
	if (graphic == nullptr)
	{
		return;
	}
	const bool isHighlighted = m_IsUnderPointer || (IsSelected() && EventSystem::ShowsSelection());
	const UiColor& color = isDisabled      ? m_Colors.Disabled
	                       : m_IsPressed   ? m_Colors.Pressed
	                       : isHighlighted ? m_Colors.Highlighted
	                                       : m_Colors.Normal;
	const float factor = m_Colors.Multiplier;
	const Color tint{color.R * factor, color.G * factor, color.B * factor, color.A};
	graphic->FadeTint(tint, seconds);
}

void Selectable::Describe(TypeDescription& outType)
{
	outType.Field("IsInteractable", &Selectable::m_IsInteractable);
	outType.Field("TargetGraphic", &Selectable::m_TargetGraphic);
	outType.Field("Dimmed", &Selectable::m_Dimmed);
	outType.Field("Colors", &Selectable::m_Colors);
	outType.Field("Navigation", &Selectable::m_Navigation);
	outType.Operation("Select", &Selectable::Select);
}

void Button::Click()
{
	if (CanInteract())
	{
		Press();
	}
}

void Button::Press()
{
	OnClicked();
	UiAction::RunAll(m_Clicked);
}

void Button::HandlePointerClick(const PointerEvent& inEvent)
{
	if (inEvent.Button == PointerButton::Left)
	{
		Click();
	}
}

void Button::Describe(TypeDescription& outType)
{
	Selectable::Describe(outType);
	outType.Field("Clicked", &Button::m_Clicked);
}

} // namespace engine
