/*
 * Shows, hides and loops parts of the UI by moving, turning, scaling and fading them. The pose at
 * rest is read once, and ShowPose derives each animated pose from it, so interrupted animations
 * don't add up. Show and Hide first change m_IsVisible, then tell listeners, and then let Play run
 * a tween whose end sends the final events. Loops are separate tweens, which hiding or disabling
 * rewinds.
 */
#include "engine/ui/UiElement.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <array>

namespace engine
{

namespace
{

const Registration<UiElement> UI_ELEMENT_REGISTRATION("UiElement");

// Disabled animations take no time, and negative times count as 0.
float SecondsOf(const UiAnimation& inAnimation)
{
	return inAnimation.IsEnabled ? std::max(inAnimation.Seconds, 0.0f) + std::max(inAnimation.Delay, 0.0f) : 0.0f;
}

// Returns the eased progress of the animation after that many seconds.
float PartAt(const UiAnimation& inAnimation, float inSeconds)
{
	// Negative during the delay, which leaves the part at 0. With a delay of 0.1 and 0.4 seconds,
	// 0.3 gives 0.2 / 0.4 = 0.5 before easing. Without a duration, the part jumps to 1 when the
	// delay is over.
	const float gone = inSeconds - inAnimation.Delay;
	const float part = inAnimation.Seconds > 0.0f ? Clamp01(gone / inAnimation.Seconds) : gone >= 0.0f ? 1.0f : 0.0f;
	return ApplyEase(inAnimation.Ease, part);
}

CanvasGroup& GroupOf(SceneObject& inObject)
{
	// Added on demand, so an element's file needs no CanvasGroup.
	auto* group = inObject.GetComponent<CanvasGroup>();
	return group != nullptr ? *group : inObject.AddComponent<CanvasGroup>();
}

} // namespace

void UiAnimation::Describe(RecordDescription<UiAnimation>& outRecord)
{
	outRecord.Field("IsEnabled", &UiAnimation::IsEnabled);
	outRecord.Field("Seconds", &UiAnimation::Seconds);
	outRecord.Field("Delay", &UiAnimation::Delay);
	outRecord.Field("Ease", &UiAnimation::Ease);
	outRecord.Field("Edge", &UiAnimation::Edge);
	outRecord.Field("Offset", &UiAnimation::Offset);
}

float UiAnimations::TotalSeconds() const
{
	// The animations run side by side, so the longest counts and not the sum.
	return std::max({SecondsOf(Move), SecondsOf(Turn), SecondsOf(Scale), SecondsOf(Fade)});
}

void UiAnimations::Describe(RecordDescription<UiAnimations>& outRecord)
{
	outRecord.Field("Move", &UiAnimations::Move);
	outRecord.Field("Turn", &UiAnimations::Turn);
	outRecord.Field("Scale", &UiAnimations::Scale);
	outRecord.Field("Fade", &UiAnimations::Fade);
}

void UiElement::HandleCreated()
{
	ReadPose();
	// Set here so that HandleEnabled can start the loop and HandleStarted the entrance. An earlier
	// Show is kept.
	m_IsVisible = m_IsVisible || m_IsShownAtStart;
	if (m_RegistersItself)
	{
		UiManager::Register(*this);
	}
}

void UiElement::HandleEnabled()
{
	if (m_IsVisible && m_LoopsWhenShown)
	{
		StartLoop();
	}
}

void UiElement::HandleStarted()
{
	// It may have been shown since its creation.
	if (!m_IsVisible)
	{
		EndHiding(true);
	}
	else if (m_IsShownAtStart && !m_Animation.IsAlive())
	{
		// Show would return at once, as the element already counts as visible. This entrance
		// raises only OnShown, without the events for the beginning or the bound actions.
		Play(m_In, true, false, 0.0f, [this] { OnShown(); });
	}
}

void UiElement::HandleDestroyed()
{
	UiManager::Unregister(*this);
}

const std::string& UiElement::ElementName() const
{
	return m_ElementName.empty() ? Holder().Name() : m_ElementName;
}

void UiElement::SetElementName(std::string inName)
{
	m_ElementName = std::move(inName);
}

void UiElement::ReadPose()
{
	// Only the first call reads: later the object may be in the middle of an animation, and that
	// pose would be taken for the one at rest.
	if (!m_IsPoseKnown)
	{
		m_IsPoseKnown = true;
		m_Pose = {UiRect::Get(Holder()).AnchoredPosition(), Holder().LocalRotation(), Holder().LocalScale()};
	}
}

Vector3 UiElement::StartPosition()
{
	ReadPose();
	return {m_Pose.Position.X, m_Pose.Position.Y, 0.0f};
}

void UiElement::SetStartPosition(const Vector3& inPosition)
{
	ReadPose();
	m_Pose.Position = {inPosition.X, inPosition.Y};
	// While an animation runs, the object is left alone; a move takes up the new position in its
	// next step.
	if (m_IsVisible && !m_Animation.IsAlive())
	{
		UiRect::Get(Holder()).SetAnchoredPosition(m_Pose.Position);
	}
}

void UiElement::Show(bool inIsAtOnce)
{
	if (m_IsVisible)
	{
		return;
	}
	m_IsVisible = true;
	// Read before the alpha is reset below. If hiding is interrupted at 0.4, showing goes on from
	// 0.4 and not from 0.
	const float opacity = m_Animation.IsAlive() ? GroupOf(Holder()).Alpha() : 0.0f;
	ReadPose();
	// Undoes what the hide animation has changed.
	ShowPose(m_Out, [](const UiAnimation&) { return 0.0f; });
	GroupOf(Holder()).SetAlpha(1.0f);
	GroupOf(Holder()).SetClosing(false);
	// m_IsVisible is already true here, as HandleEnabled needs it to start the loop.
	Holder().SetActive(true);
	OnShowBegan();
	UiAction::RunAll(m_ShowBegan);
	// A listener may have called Hide in the meantime; its animation must not be replaced.
	if (m_IsVisible)
	{
		Play(m_In, true, inIsAtOnce, opacity, [this] {
			OnShown();
			UiAction::RunAll(m_Shown);
		});
	}
}

void UiElement::Hide(bool inIsAtOnce, bool inDisables)
{
	if (!m_IsVisible)
	{
		return;
	}
	m_IsVisible = false;
	// Taken before StopLoop, because rewinding a looping fade changes the alpha.
	const float opacity = m_Animation.IsAlive() ? GroupOf(Holder()).Alpha() : 1.0f;
	// Blocks further clicks, such as a second one on the same button.
	GroupOf(Holder()).SetClosing(true);
	StopLoop();
	OnHideBegan();
	UiAction::RunAll(m_HideBegan);
	// A listener may have shown the element again, and then it must not disappear.
	if (!m_IsVisible)
	{
		Play(m_Out, false, inIsAtOnce, opacity, [this, inDisables] {
			EndHiding(inDisables);
			OnHidden();
			UiAction::RunAll(m_Hidden);
		});
	}
}

void UiElement::EndHiding(bool inDisables)
{
	// Also keeps pointers away.
	GroupOf(Holder()).SetAlpha(0.0f);
	// Otherwise the object stays active and is only invisible.
	if (inDisables && !m_StaysActive)
	{
		Holder().SetActive(false);
	}
}

void UiElement::Play(const UiAnimations& inAnimations, bool inIsComing, bool inIsAtOnce, float inOpacity,
                     std::function<void()> inEnd)
{
	m_Animation.Stop();
	const float total = inIsAtOnce ? 0.0f : inAnimations.TotalSeconds();
	// inAnimations is captured by reference and used until the tween ends, so callers must pass a
	// member such as m_In, not a temporary.
	const auto show = [this, &inAnimations, inIsComing, inOpacity](float inSeconds) {
		ShowPose(inAnimations, [=](const UiAnimation& inAnimation) {
			const float part = PartAt(inAnimation, inSeconds);
			// ShowPose expects 0 for shown, so the progress is reversed while the element appears.
			return inIsComing ? 1.0f - part : part;
		});
		if (inAnimations.Fade.IsEnabled)
		{
			CanvasGroup& group = GroupOf(Holder());
			// ShowPose has just set the fade's own alpha, which is now fitted to the starting
			// opacity. With 0.4 at the start and a fade at 0.5, showing gives 0.4 + 0.6 * 0.5 =
			// 0.7; hiding from 0.7 gives 0.35.
			group.SetAlpha(inIsComing ? Lerp(inOpacity, 1.0f, group.Alpha()) : inOpacity * group.Alpha());
		}
	};
	if (total <= 0.0f)
	{
		// Goes straight to the final pose, and inEnd runs before Play returns.
		ShowPose(inAnimations, [inIsComing](const UiAnimation&) { return inIsComing ? 0.0f : 1.0f; });
		inEnd();
		return;
	}
	// Applies the first pose now, so that the object does not stay in its old one until the
	// tween's first step.
	show(0.0f);
	// The tween only counts seconds and must stay linear: PartAt applies each animation's own
	// delay and ease.
	m_Animation = Tween::Number(0.0f, total, static_cast<double>(total), show);
	m_Animation.SetEase(Ease::Linear).SetUnscaled().SetTarget(*this).OnCompleted(std::move(inEnd));
}

void UiElement::ShowPose(const UiAnimations& inAnimations, const std::function<float(const UiAnimation&)>& inPart)
{
	if (inAnimations.Move.IsEnabled)
	{
		const float part = inPart(inAnimations.Move);
		const Vector2 way = part != 0.0f ? WayOut(inAnimations.Move) * part : Vector2();
		UiRect::Get(Holder()).SetAnchoredPosition(m_Pose.Position + way);
	}
	if (inAnimations.Turn.IsEnabled)
	{
		const Vector3 turn = inAnimations.Turn.Offset * inPart(inAnimations.Turn);
		Holder().SetLocalRotation(m_Pose.Rotation * Quaternion::FromEuler(turn));
	}
	if (inAnimations.Scale.IsEnabled)
	{
		const float part = inPart(inAnimations.Scale);
		// Goes from a factor of 1 to the offset: 0.8 at half way gives 0.9, multiplied with the
		// scale at rest.
		const Vector3 scale = Vector3::One() + (inAnimations.Scale.Offset - Vector3::One()) * part;
		Holder().SetLocalScale(engine::Scale(m_Pose.Scale, scale));
	}
	if (inAnimations.Fade.IsEnabled)
	{
		const float part = inPart(inAnimations.Fade);
		GroupOf(Holder()).SetAlpha(1.0f + (inAnimations.Fade.Offset.X - 1.0f) * part);
	}
}

Vector2 UiElement::WayOut(const UiAnimation& inMove)
{
	const Canvas* canvas = Canvas::Find(Holder());
	const SceneObject* parent = Holder().Parent();
	if (inMove.Edge == UiEdge::Place || canvas == nullptr || parent == nullptr)
	{
		return {inMove.Offset.X, inMove.Offset.Y};
	}
	// The screen in the parent's coordinates, and the element's position when shown.
	const std::array<Vector3, 4> corners = canvas->RootCanvas().Area().WorldCorners();
	const Vector3 low = parent->InverseTransformPoint(corners[0]);
	const Vector3 high = parent->InverseTransformPoint(corners[2]);
	UiRect& area = UiRect::Get(Holder());
	const Vector3& local = Holder().LocalPosition();
	// The local position at rest, even while the element is moved: the current one, corrected by
	// the distance from the anchored position to its value at rest.
	const Vector2 place = Vector2{local.X, local.Y} + m_Pose.Position - area.AnchoredPosition();
	const Rect shape = area.Local();
	switch (inMove.Edge)
	{
	case UiEdge::Left:
		// Puts the right side on the screen's left edge. With the edge at -960, the place at -700
		// and the right side at 100, the way is -360, and -700 - 360 + 100 is -960.
		return {low.X - place.X - shape.Right(), 0.0f};
	case UiEdge::Right:
		return {high.X - place.X - shape.X, 0.0f};
	case UiEdge::Top:
		return {0.0f, high.Y - place.Y - shape.Y};
	// Only Bottom arrives here, since Place has returned above.
	default:
		return {0.0f, low.Y - place.Y - shape.Top()};
	}
}

void UiElement::StartLoop()
{
	StopLoop();
	ReadPose();
	for (UiAnimation UiAnimations::*const kind :
	     {&UiAnimations::Move, &UiAnimations::Turn, &UiAnimations::Scale, &UiAnimations::Fade})
	{
		const UiAnimation& animation = m_Loop.*kind;
		if (!animation.IsEnabled)
		{
			continue;
		}
		// Each kind gets its own tween, as duration, delay and ease may differ. All others are
		// disabled in this copy, so the tweens don't overwrite each other's values.
		UiAnimations alone;
		alone.*kind = animation;
		Tween tween = Tween::Number(0.0f, 1.0f, static_cast<double>(animation.Seconds), [this, alone](float inPart) {
			ShowPose(alone, [inPart](const UiAnimation&) { return inPart; });
		});
		tween.SetEase(animation.Ease).SetDelay(static_cast<double>(animation.Delay)).SetUnscaled().SetTarget(*this);
		m_Looping.push_back(tween.SetLoops(-1, TweenLoop::PingPong));
	}
}

void UiElement::StopLoop()
{
	// The list is emptied before the tweens are rewound. Rewinding leads back to part 0, the pose
	// at rest, from which the hide animation starts.
	for (Tween& tween : std::exchange(m_Looping, {}))
	{
		tween.Rewind();
	}
}

void UiElement::Describe(TypeDescription& outType)
{
	outType.Field("ElementName", &UiElement::m_ElementName);
	outType.Field("IsShownAtStart", &UiElement::m_IsShownAtStart);
	outType.Field("StaysActive", &UiElement::m_StaysActive);
	outType.Field("RegistersItself", &UiElement::m_RegistersItself);
	outType.Field("LoopsWhenShown", &UiElement::m_LoopsWhenShown);
	outType.Field("In", &UiElement::m_In);
	outType.Field("Out", &UiElement::m_Out);
	outType.Field("Loop", &UiElement::m_Loop);
	outType.Field("ShowBegan", &UiElement::m_ShowBegan);
	outType.Field("Shown", &UiElement::m_Shown);
	outType.Field("HideBegan", &UiElement::m_HideBegan);
	outType.Field("Hidden", &UiElement::m_Hidden);
	outType.Operation("Show", &UiElement::Show);
	// Bound to the variant without parameters, so data files get the default: animated, and
	// inactive afterwards unless the element stays active.
	outType.Operation("Hide", &UiElement::HideAnimated);
	outType.Operation("StartLoop", &UiElement::StartLoop);
	outType.Operation("StopLoop", &UiElement::StopLoop);
}

} // namespace engine
