#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiAction.h"

#include <functional>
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
	// Of a move to a place; the degrees of a turn; the scale to shrink or grow to; x is the alpha to fade to.
	Vector3 Offset;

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

// A part of the screens that is shown and hidden by name through the UiManager. It stands in its file active and as it
// looks when shown, and is hidden before the first picture; whatever is below it has been created and enabled once by
// then. While it is hidden its object is inactive; one that stays active is only not seen.
class UiElement final : public Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override { StopLoop(); }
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
	// Its anchored place when shown, to which it moves.
	Vector3 StartPosition();
	void SetStartPosition(const Vector3& inPosition);

	// The looping animations, there and back, until they are stopped or it is hidden.
	void StartLoop();
	void StopLoop();

	// Before it is created: an element that does not is only found by who registers it.
	void SetRegistersItself(bool inRegisters) { m_RegistersItself = inRegisters; }

	static void Describe(TypeDescription& outType);

private:
	// What it looks like when it is shown, from where the animations go and come.
	struct Pose
	{
		Vector2 Position;
		Quaternion Rotation;
		Vector3 Scale = Vector3::One();
	};

	void HideSoftly() { Hide(); }
	void ReadPose();
	void Play(const UiAnimations& inAnimations, bool inIsComing, bool inIsAtOnce, std::function<void()> inEnd);
	// Each animation's part, 0 when it is shown and 1 when it is away.
	void ShowPose(const UiAnimations& inAnimations, const std::function<float(const UiAnimation&)>& inPart);
	Vector2 WayOut(const UiAnimation& inMove);
	void EndHiding(bool inDisables);

	std::string m_ElementName;
	bool m_IsShownAtStart = false;
	bool m_StaysActive = false;
	bool m_RegistersItself = true;
	bool m_LoopsWhenShown = false;
	UiAnimations m_In;
	UiAnimations m_Out;
	UiAnimations m_Loop;
	std::vector<UiAction> m_ShowBegan;
	std::vector<UiAction> m_Shown;
	std::vector<UiAction> m_HideBegan;
	std::vector<UiAction> m_Hidden;

	bool m_IsVisible = false;
	bool m_IsPoseKnown = false;
	Pose m_Pose;
	Tween m_Animation;
	std::vector<Tween> m_Looping;
};

} // namespace engine
