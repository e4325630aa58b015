/*
 * Animates values by calling a function with an eased fraction in each frame. The factory methods
 * wrap the caller's function or an object's setter into a TweenRun and put it into one global
 * list, which shares ownership with the Tween handles. StepAll advances the list: Step counts the
 * time, PartAt turns it into a fraction and Show applies it. Ending a run just marks it as over;
 * StepAll removes it from the list after its loop.
 */
#include "engine/tween/Tween.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <vector>

namespace engine
{

// The state shared by a Tween handle and the list of running tweens. IsOver goes from false to
// true and is not reset, so a tween that has ended cannot be started again.
struct TweenRun
{
	// Applies the value at this fraction of the way. It may lie outside 0..1 if the easing overshoots or loops are
	// added.
	std::function<void(float)> Apply;
	// Taken out before it is called, so it runs at most once.
	std::function<void()> Completed;
	// Duration of a single loop, without the delay.
	double Seconds = 0.0;
	// Waited for once, before the first loop, not between loops.
	double Delay = 0.0;
	engine::Ease Ease = DEFAULT_EASE;
	// Negative means endless. End() replaces it with the number of loops to finish.
	int Loops = 1;
	TweenLoop Loop = TweenLoop::Restart;
	bool IsUnscaled = false;
	// Tells a tween without a target from one whose target was destroyed, as Target is empty in
	// both cases.
	bool HasTarget = false;
	Ref<const Trackable> Target;

	// Includes the delay.
	double Elapsed = 0.0;
	bool HasBegun = false; // the first step always shows the start value
	bool IsPaused = false;
	bool IsOver = false;

	float PartAt(double inElapsed) const;
	void Show(float inPart);
	void Step();
	void End(TweenEnd inEnd);
};

namespace
{

std::vector<std::shared_ptr<TweenRun>>& Running()
{
	static std::vector<std::shared_ptr<TweenRun>> running;
	return running;
}

std::shared_ptr<TweenRun> Start(double inSeconds, std::function<void(float)> inApply)
{
	auto run = std::make_shared<TweenRun>();
	run->Seconds = std::max(inSeconds, 0.0);
	run->Apply = std::move(inApply);
	// Listed before the caller has configured it. That works because nothing is applied until
	// StepAll reaches it.
	Running().push_back(run);
	return run;
}

// Linear interpolation without clamping, for easing functions that overshoot.
template <class Value>
Value Mix(const Value& inFrom, const Value& inTo, float inPart)
{
	return inFrom + (inTo - inFrom) * inPart;
}

template <>
Color Mix(const Color& inFrom, const Color& inTo, float inPart)
{
	return {Mix(inFrom.R, inTo.R, inPart), Mix(inFrom.G, inTo.G, inPart), Mix(inFrom.B, inTo.B, inPart),
	        Mix(inFrom.A, inTo.A, inPart)};
}

// Reads the start value when the tween really begins.
template <class Value, class Read, class Write>
std::function<void(float)> FromPresent(Read inRead, Write inWrite)
{
	// The start value is kept inside the function, so all loops start from the same value instead
	// of reading the object again.
	return [inRead, inWrite, from = std::optional<Value>()](float inPart) mutable {
		if (!from)
		{
			from = inRead();
		}
		inWrite(*from, inPart);
	};
}

} // namespace

float TweenRun::PartAt(double inElapsed) const
{
	// A tween without duration is at its end immediately.
	const double runs = Seconds > 0.0 ? inElapsed / Seconds : static_cast<double>(std::max(Loops, 1));
	// With 2 seconds and 3 loops, an elapsed time of 5 gives runs = 2.5, thus whole = 2 and part =
	// 0.5.
	const bool isAtEnd = Loops >= 0 && runs >= static_cast<double>(Loops);
	// The end counts as the last loop at part 1. Plain rounding down would give the next loop at
	// part 0 and jump back to the start.
	const double whole = isAtEnd ? static_cast<double>(std::max(Loops, 1) - 1) : std::floor(runs);
	const float part = isAtEnd ? 1.0f : static_cast<float>(runs - whole);
	if (Loop == TweenLoop::PingPong && std::fmod(whole, 2.0) != 0.0)
	{
		// Backwards loops mirror the time before easing, so they retrace the same curve. After an
		// even number of loops, the tween ends at its start value.
		return ApplyEase(Ease, 1.0f - part);
	}
	// The finished loops are added after easing: in the third loop, an eased 0.5 becomes 2.5.
	return ApplyEase(Ease, part) + (Loop == TweenLoop::Add ? static_cast<float>(whole) : 0.0f);
}

void TweenRun::Show(float inPart)
{
	// An exception ends this tween but not the loop over the others. If it happens in a normal
	// step, OnCompleted is not called, because End() then returns early.
	try
	{
		Apply(inPart);
	}
	catch (const std::exception& error)
	{
		Log::Exception("Tween", error);
		IsOver = true;
	}
}

void TweenRun::Step()
{
	// Must come before anything is applied, because the functions made by MoveTo and its relatives
	// hold a plain reference to the object.
	if (HasTarget && !Target)
	{
		IsOver = true;
	}
	if (IsOver || IsPaused)
	{
		return;
	}
	// The frame in which the tween begins adds no time, so a long frame before it does not skip
	// the start of the animation.
	if (HasBegun)
	{
		Elapsed += static_cast<double>(IsUnscaled ? Time::UnscaledDelta() : Time::Delta());
	}
	HasBegun = true;
	const double elapsed = Elapsed - Delay;
	// Nothing is applied during the delay, so FromPresent does not read the start value yet.
	if (elapsed < 0.0)
	{
		return;
	}
	// Frame times are rounded, so the end may be missed by a rounding error.
	if (Loops >= 0 && elapsed >= Seconds * Loops - 1e-5)
	{
		// Shows the exact end value. A tween with duration 0 or 0 loops gets here in its first
		// step after the delay.
		End(TweenEnd::Complete);
		return;
	}
	Show(PartAt(elapsed));
}

void TweenRun::End(TweenEnd inEnd)
{
	if (IsOver)
	{
		return;
	}
	// Set before any callback, so that a callback which stops its own tween returns above instead
	// of ending it twice.
	IsOver = true;
	if (inEnd == TweenEnd::Stay || (HasTarget && !Target))
	{
		return;
	}
	// An endless tween ends at the end of its current loop.
	const double runs =
	    Loops >= 0 || Seconds <= 0.0 ? Loops : std::floor(std::max(Elapsed - Delay, 0.0) / Seconds) + 1.0;
	// An endless tween of 2 seconds that is stopped after 5 gets floor(2.5) + 1 = 3 loops and
	// shows the end of the third. At least one loop is needed to reach an end value.
	Loops = std::max(static_cast<int>(runs), 1);
	Show(PartAt(Seconds * Loops));
	// Moved into a local variable, so the function stays intact while it runs, even if it sets
	// another OnCompleted on this tween.
	if (const std::function<void()> completed = std::exchange(Completed, nullptr))
	{
		try
		{
			completed();
		}
		catch (const std::exception& error)
		{
			Log::Exception("Tween", error);
		}
	}
}

Tween Tween::Number(float inFrom, float inTo, double inSeconds, std::function<void(float)> inStep)
{
	return Tween(Start(inSeconds, [=, step = std::move(inStep)](float inPart) { step(Mix(inFrom, inTo, inPart)); }));
}

Tween Tween::Whole(int inFrom, int inTo, double inSeconds, std::function<void(int)> inStep)
{
	// Rounds to the nearest number, so the same one may be passed in several frames. A float holds
	// whole numbers exactly up to 16,777,216.
	return Number(static_cast<float>(inFrom), static_cast<float>(inTo), inSeconds,
	              [step = std::move(inStep)](float inValue) { step(RoundToInt(inValue)); });
}

Tween Tween::Colors(const Color& inFrom, const Color& inTo, double inSeconds, std::function<void(const Color&)> inStep)
{
	return Tween(Start(inSeconds, [=, step = std::move(inStep)](float inPart) { step(Mix(inFrom, inTo, inPart)); }));
}

Tween Tween::Vector(const Vector3& inFrom, const Vector3& inTo, double inSeconds,
                    std::function<void(const Vector3&)> inStep)
{
	return Tween(Start(inSeconds, [=, step = std::move(inStep)](float inPart) { step(Mix(inFrom, inTo, inPart)); }));
}

Tween Tween::MoveTo(SceneObject& inObject, const Vector3& inPosition, double inSeconds)
{
	return Tween(Start(inSeconds, FromPresent<Vector3>([&inObject] { return inObject.LocalPosition(); },
	                                                   [&inObject, inPosition](const Vector3& inFrom, float inPart) {
		                                                   inObject.SetLocalPosition(Mix(inFrom, inPosition, inPart));
	                                                   })))
	    .SetTarget(inObject);
}

Tween Tween::RotateTo(SceneObject& inObject, const Quaternion& inRotation, double inSeconds)
{
	return Tween(Start(inSeconds,
	                   FromPresent<Quaternion>([&inObject] { return inObject.LocalRotation(); },
	                                           [&inObject, inRotation](const Quaternion& inFrom, float inPart) {
		                                           inObject.SetLocalRotation(Slerp(inFrom, inRotation, inPart));
	                                           })))
	    .SetTarget(inObject);
}

Tween Tween::TurnTo(SceneObject& inObject, const Vector3& inDegrees, double inSeconds)
{
	// Each angle is mixed by itself, without looking for the shorter way: from 350 to 10 degrees
	// it turns back by 340.
	return Tween(Start(inSeconds, FromPresent<Vector3>([&inObject] { return inObject.LocalEuler(); },
	                                                   [&inObject, inDegrees](const Vector3& inFrom, float inPart) {
		                                                   inObject.SetLocalEuler(Mix(inFrom, inDegrees, inPart));
	                                                   })))
	    .SetTarget(inObject);
}

Tween Tween::TurnBy(SceneObject& inObject, const Vector3& inDegrees, double inSeconds)
{
	return Tween(Start(inSeconds, FromPresent<Quaternion>(
	                                  [&inObject] { return inObject.LocalRotation(); },
	                                  [&inObject, inDegrees](const Quaternion& inFrom, float inPart) {
		                                  // Scales the angles before making the quaternion, so 720
		                                  // degrees are at 180 after a quarter of the way.
		                                  // Interpolating between two quaternions would lose the
		                                  // full turns.
		                                  inObject.SetLocalRotation(inFrom * Quaternion::FromEuler(inDegrees * inPart));
	                                  })))
	    .SetTarget(inObject);
}

Tween Tween::PunchRotation(SceneObject& inObject, const Vector3& inDegrees, double inSeconds, int inVibrato,
                           float inElasticity)
{
	// inVibrato counts half swings per second: 10 for 0.5 seconds makes 5, each lasting 0.1
	// seconds. At least one is made, so that short punches still move.
	const float swings = std::max(static_cast<float>(inVibrato) * static_cast<float>(inSeconds), 1.0f);
	const auto turn = [=, &inObject](const Vector3& inFrom, float inPart) {
		// Half a swing out, then back through the centre, weaker each time.
		const float swing = std::sin(inPart * swings * std::numbers::pi_v<float>) * (1.0f - inPart);
		// With an elasticity of 0, the object swings to one side only.
		inObject.SetLocalEuler(inFrom + inDegrees * (swing < 0.0f ? swing * inElasticity : swing));
	};
	// Linear, because the default easing would make the swings uneven in time.
	return Tween(Start(inSeconds, FromPresent<Vector3>([&inObject] { return inObject.LocalEuler(); }, turn)))
	    .SetTarget(inObject)
	    .SetEase(Ease::Linear);
}

Tween Tween::Shake(SceneObject& inObject, double inSeconds, float inSpeed, float inReach)
{
	const auto shake = [=, &inObject](const Vector3& inFrom, float inPart) {
		// Based on seconds rather than the fraction, so a longer shake is not a slower one.
		const float angle = inPart * static_cast<float>(inSeconds) * inSpeed;
		// Reaches 0 at the end, which puts the object back exactly where it was.
		const float reach = inReach * (1.0f - inPart);
		// Two frequencies without a common period never repeat, so it looks random but is the same each time.
		inObject.SetLocalPosition(inFrom +
		                          Vector3{std::sin(angle * 1.31f) * reach, std::sin(angle * 1.93f) * reach, 0.0f});
	};
	return Tween(Start(inSeconds, FromPresent<Vector3>([&inObject] { return inObject.LocalPosition(); }, shake)))
	    .SetTarget(inObject)
	    .SetEase(Ease::Linear);
}

Tween& Tween::SetEase(Ease inEase)
{
	// Like the other setters, needs a handle from one of the factory methods; a
	// default-constructed one has no run.
	m_Run->Ease = inEase;
	return *this;
}

Tween& Tween::SetDelay(double inSeconds)
{
	m_Run->Delay = std::max(inSeconds, 0.0);
	return *this;
}

Tween& Tween::SetLoops(int inCount, TweenLoop inLoop)
{
	m_Run->Loops = inCount;
	m_Run->Loop = inLoop;
	return *this;
}

Tween& Tween::SetUnscaled()
{
	m_Run->IsUnscaled = true;
	return *this;
}

Tween& Tween::SetTarget(const Trackable& inTarget)
{
	m_Run->HasTarget = true;
	m_Run->Target = inTarget;
	return *this;
}

Tween& Tween::OnCompleted(std::function<void()> inAction)
{
	// Replaces an earlier action; there is just one per tween.
	m_Run->Completed = std::move(inAction);
	return *this;
}

bool Tween::IsAlive() const
{
	// Checks the target too, since a run whose target is gone is not marked as over until the next
	// StepAll.
	return m_Run != nullptr && !m_Run->IsOver && (!m_Run->HasTarget || m_Run->Target);
}

void Tween::SetPaused(bool inIsPaused)
{
	if (m_Run != nullptr)
	{
		m_Run->IsPaused = inIsPaused;
	}
}

void Tween::Stop(TweenEnd inEnd)
{
	if (m_Run != nullptr)
	{
		m_Run->End(inEnd);
	}
}

void Tween::Rewind()
{
	if (IsAlive())
	{
		// Ends the run first, so that no later step overwrites the start value. OnCompleted is not
		// called.
		m_Run->End(TweenEnd::Stay);
		m_Run->Show(0.0f);
	}
}

void Tween::StopAll(const Trackable& inTarget, TweenEnd inEnd)
{
	// A copy, because tweens that a completion starts on the same target must not be stopped.
	const std::vector<std::shared_ptr<TweenRun>> running = Running();
	for (const std::shared_ptr<TweenRun>& run : running)
	{
		if (run->HasTarget && run->Target == &inTarget)
		{
			run->End(inEnd);
		}
	}
}

bool Tween::IsAnyAlive(const Trackable& inTarget)
{
	// Counts delayed and paused tweens as well, but none without a target.
	return std::any_of(Running().begin(), Running().end(), [&inTarget](const std::shared_ptr<TweenRun>& inRun) {
		return !inRun->IsOver && inRun->HasTarget && inRun->Target == &inTarget;
	});
}

void Tween::StepAll()
{
	std::vector<std::shared_ptr<TweenRun>>& running = Running();
	// Tweens that are started meanwhile begin in the next frame.
	const std::size_t count = running.size();
	// By index, because a callback that starts a tween may reallocate the list. Callbacks must not
	// call StepAll, whose removal would shorten the list during this loop.
	for (std::size_t i = 0; i < count; ++i)
	{
		// A copy of the pointer, since a reference into the list would dangle after such a
		// reallocation.
		const std::shared_ptr<TweenRun> run = running[i];
		run->Step();
	}
	std::erase_if(running, [](const std::shared_ptr<TweenRun>& inRun) { return inRun->IsOver; });
}

} // namespace engine
