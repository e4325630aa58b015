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
	Place // at an offset from its own position
};

// One animation with which an element appears, disappears or loops.
struct UiAnimation
{
	bool IsEnabled = false;
	float Seconds = 0.3f;
	float Delay = 0.0f;
	engine::Ease Ease = engine::Ease::CubicOut;
	UiEdge Edge = UiEdge::Left; // for moves
	// For a move to a place, its offset; for a turn, degrees; for scaling, the factor; for fading, the alpha in X.
	Vector3 Offset;

	static void Describe(RecordDescription<UiAnimation>& outRecord);
};

// Animations that run together, one of each kind.
struct UiAnimations
{
	UiAnimation Move;
	UiAnimation Turn;
	UiAnimation Scale;
	UiAnimation Fade;

	// Seconds until the last animation has ended, delays included; 0 without any.
	float TotalSeconds() const;

	static void Describe(RecordDescription<UiAnimations>& outRecord);
};

// Part of the UI that the UiManager shows and hides by name, with animations. In its file it is active and looks as
// when shown. It is hidden before the first frame is rendered; by then everything below it has been created and enabled
// once. While hidden, its object is inactive, or only invisible if it stays active.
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

	// The object's name if not set.
	const std::string& ElementName() const;
	void SetElementName(std::string inName);

	// Do nothing if the element is already shown or hidden.
	void Show(bool inIsAtOnce = false);
	void Hide(bool inIsAtOnce = false, bool inDisables = true);
	// True from the start of showing to the start of hiding.
	bool IsVisible() const { return m_IsVisible; }

	UiAnimations& In() { return m_In; }
	UiAnimations& Out() { return m_Out; }
	// Anchored position of the element while it is shown. The animations move it there and away.
	Vector3 StartPosition();
	void SetStartPosition(const Vector3& inPosition);

	// Plays the looping animations back and forth, until they are stopped or the element is hidden.
	void StartLoop();
	void StopLoop();

	// Call it before the element is created. The UiManager finds an element that does not register itself only after
	// `UiManager::Register`.
	void SetRegistersItself(bool inRegisters) { m_RegistersItself = inRegisters; }

	static void Describe(TypeDescription& outType);

private:
	// The pose when shown, where all animations begin or end.
	struct Pose
	{
		Vector2 Position;
		Quaternion Rotation;
		Vector3 Scale = Vector3::One();
	};

	void HideAnimated() { Hide(); }
	void ReadPose();
	// Fades from inOpacity on. It is what an interrupted animation has reached; otherwise the element would flash.
	void Play(const UiAnimations& inAnimations, bool inIsComing, bool inIsAtOnce, float inOpacity,
	          std::function<void()> inEnd);
	// `inPart` returns each animation's progress: 0 when shown, 1 when hidden.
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
