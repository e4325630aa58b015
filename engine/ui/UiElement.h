#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiAction.h"

#include <string>
#include <vector>

namespace engine
{

class CanvasGroup;
class UiRect;

// Where a moving element comes from, or goes to.
enum class UiEdge
{
	Left,
	Right,
	Top,
	Bottom,
	Place // at an offset from its own place
};

// One way in which an element comes or goes. The durations can be read, for those who wait for them.
struct UiAnimation
{
	bool IsEnabled = false;
	float Seconds = 0.3f;
	float Delay = 0.0f;
	engine::Ease Ease = engine::Ease::CubicOut;
	UiEdge Edge = UiEdge::Left; // of a move
	Vector3 Offset;             // of a move to a place; degrees of a turn; the scale of a scaling

	static void Describe(RecordDescription<UiAnimation>& outRecord);
};

struct UiAnimations
{
	UiAnimation Move;
	UiAnimation Turn;
	UiAnimation Scale;
	UiAnimation Fade;

	// Until the last of them has ended, delay included; 0 without any.
	float TotalSeconds() const;

	static void Describe(RecordDescription<UiAnimations>& outRecord);
};

// A part of the screens that is shown and hidden by name through the UiManager. While it is hidden its object is
// inactive, unless it is told to stay. It stands in its file as it looks when shown, and is hidden as soon as its scene
// runs; whatever is below it has been created and enabled once by then.
class UiElement final : public Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

	Event<> OnShowBegan;
	Event<> OnShown; // the last animation has ended
	Event<> OnHideBegan;
	Event<> OnHidden;

	// The object's name unless it is set.
	const std::string& ElementName() const;
	void SetElementName(std::string inName);

	// Harmless when it is so already.
	void Show(bool inIsAtOnce = false);
	void Hide(bool inIsAtOnce = false, bool inDisables = true);
	// From the beginning of its showing to the beginning of its hiding.
	bool IsVisible() const { return m_IsVisible; }

	UiAnimations& In() { return m_In; }
	UiAnimations& Out() { return m_Out; }
	// The anchored place where it stands when shown.
	Vector3 StartPosition() const;
	void SetStartPosition(const Vector3& inPosition);

	// What it does for as long as it is shown, or until it is stopped.
	void StartLoop();
	void StopLoop();

	static void Describe(TypeDescription& outType);

private:
	std::string m_ElementName;
	bool m_IsShownAtStart = false;
	bool m_StaysActive = false;
	bool m_RegistersItself = true;
	UiAnimations m_In;
	UiAnimations m_Out;
	UiAnimations m_Loop;
	std::vector<UiAction> m_ShowBegan;
	std::vector<UiAction> m_Shown;
	std::vector<UiAction> m_HideBegan;
	std::vector<UiAction> m_Hidden;

	bool m_IsVisible = false;
};

} // namespace engine
