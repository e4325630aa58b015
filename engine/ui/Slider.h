#pragma once

#include "engine/ui/Selectable.h"

namespace engine
{

class UiRect;

// A number that is set by dragging or by arrow keys.
class Slider : public Selectable, public DragTarget
{
public:
	void HandleEnabled() override;

	// Raised only if the value has changed.
	Event<float> OnValueChanged;

	float Value() const { return m_Value; }
	void SetValue(float inValue);
	void SetValueSilently(float inValue);
	float Min() const { return m_Min; }
	float Max() const { return m_Max; }
	void SetRange(float inMin, float inMax);
	// 0..1.
	float NormalizedValue() const;
	void SetNormalizedValue(float inValue);

	void HandlePointerDown(const PointerEvent& inEvent) override;
	void HandleDragged(const PointerEvent& inEvent) override;
	bool HandleMove(Vector2 inDirection) override;
	// Left and right change the value, so confirming selects the navigation's right neighbour.
	void HandleSubmit() override;

	static void Describe(TypeDescription& outType);

private:
	void Follow(const PointerEvent& inEvent);
	void Change(float inValue, bool inNotifies);
	void Show();

	float m_Min = 0.0f;
	float m_Max = 1.0f;
	float m_Value = 0.0f;
	bool m_IsWhole = false;
	bool m_IsVertical = false;
	Ref<UiRect> m_Fill;   // stretched from the start to the value
	Ref<UiRect> m_Handle; // stands at the value
	std::vector<UiAction> m_Changed;
};

} // namespace engine
