#include "engine/ui/Slider.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<Slider> SLIDER_REGISTRATION("Slider");

// Fraction of the whole range per press of an arrow key.
constexpr float KEY_STEP = 0.1f;

} // namespace

void Slider::HandleEnabled()
{
	Selectable::HandleEnabled();
	Show();
}

void Slider::SetValue(float inValue)
{
	Change(inValue, true);
}

void Slider::SetValueSilently(float inValue)
{
	Change(inValue, false);
}

void Slider::SetRange(float inMin, float inMax)
{
	m_Min = inMin;
	m_Max = std::max(inMin, inMax);
	Change(m_Value, true);
	Show();
}

float Slider::NormalizedValue() const
{
	return m_Max > m_Min ? Clamp01((m_Value - m_Min) / (m_Max - m_Min)) : 0.0f;
}

void Slider::SetNormalizedValue(float inValue)
{
	SetValue(Lerp(m_Min, m_Max, inValue));
}

void Slider::Change(float inValue, bool inNotifies)
{
	const float value = std::clamp(m_IsWhole ? std::round(inValue) : inValue, m_Min, m_Max);
	// NaN fails both comparisons and changes nothing.
	if (!(value < m_Value || value > m_Value))
	{
		return;
	}
	m_Value = value;
	Show();
	if (inNotifies)
	{
		OnValueChanged(value);
		UiAction::RunAll(m_Changed);
	}
}

void Slider::Show()
{
	const float part = NormalizedValue();
	if (m_Fill)
	{
		m_Fill->SetAnchors({0.0f, 0.0f}, m_IsVertical ? Vector2{1.0f, part} : Vector2{part, 1.0f});
	}
	if (m_Handle)
	{
		const UiAnchors anchors = m_Handle->Anchors();
		m_Handle->SetAnchors(m_IsVertical ? Vector2{anchors.Min.X, part} : Vector2{part, anchors.Min.Y},
		                     m_IsVertical ? Vector2{anchors.Max.X, part} : Vector2{part, anchors.Max.Y});
	}
}

void Slider::HandlePointerDown(const PointerEvent& inEvent)
{
	Selectable::HandlePointerDown(inEvent);
	Follow(inEvent);
}

void Slider::HandleDragged(const PointerEvent& inEvent)
{
	Follow(inEvent);
}

void Slider::Follow(const PointerEvent& inEvent)
{
	// The handle moves within its parent. Without a handle, the whole slider counts.
	const SceneObject* way = m_Handle ? m_Handle->Holder().Parent() : &Holder();
	UiRect* area = way != nullptr ? UiRect::Find(*way) : nullptr;
	const Canvas* canvas = Canvas::Find(Holder());
	Vector3 world;
	if (inEvent.Button != PointerButton::Left || !CanInteract() || area == nullptr || canvas == nullptr ||
	    !canvas->ScreenToWorld(inEvent.Position, world))
	{
		return;
	}
	const Vector3 point = way->InverseTransformPoint(world);
	const Rect local = area->Local();
	const float place = m_IsVertical ? (point.Y - local.Y) / local.Height : (point.X - local.X) / local.Width;
	SetNormalizedValue(place);
}

bool Slider::HandleMove(Vector2 inDirection)
{
	const float way = m_IsVertical ? inDirection.Y : inDirection.X;
	if (way == 0.0f || !CanInteract())
	{
		return false;
	}
	const float before = m_Value;
	SetValue(m_Value + way * (m_IsWhole ? 1.0f : (m_Max - m_Min) * KEY_STEP));
	// At its end, the direction leads on to the next element.
	return m_Value != before;
}

void Slider::HandleSubmit()
{
	if (Navigation().Right)
	{
		Navigation().Right->Select();
	}
}

void Slider::Describe(TypeDescription& outType)
{
	Selectable::Describe(outType);
	outType.Field("Min", &Slider::m_Min);
	outType.Field("Max", &Slider::m_Max);
	outType.Field("Value", &Slider::m_Value);
	outType.Field("IsWhole", &Slider::m_IsWhole);
	outType.Field("IsVertical", &Slider::m_IsVertical);
	outType.Field("Fill", &Slider::m_Fill);
	outType.Field("Handle", &Slider::m_Handle);
	outType.Field("Changed", &Slider::m_Changed);
}

} // namespace engine
