#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"
#include "engine/tween/Ease.h"

#include <functional>
#include <memory>

namespace engine
{

class SceneObject;
class Trackable;
struct TweenRun;

// What a repeated tween does after its first run.
enum class TweenLoop
{
	Restart,
	PingPong, // forwards, then backwards; each counts as a loop
	Add       // continues from the value it has reached
};

enum class TweenEnd
{
	Stay,    // stops where it is, without calling OnCompleted
	Complete // jumps to its end and calls OnCompleted
};

// Animates a value over time:
//
//     Tween::Number(0.0f, 1.0f, 0.4, [this](float inAlpha) { m_Group->SetAlpha(inAlpha); }).SetTarget(*this);
//     Tween::MoveTo(Holder(), {0, 40, 0}, 0.3).SetEase(Ease::BackOut).OnCompleted([] { ... });
//
// A tween begins with the next call of StepAll, after the frame's updates and waiting tasks, so it can be configured
// until then. It continues while its target is inactive, and ends silently when its target is destroyed. Dropping this
// handle does not stop it.
class Tween
{
public:
	// Each calls inStep in every frame, the last time with the end value.
	static Tween Number(float inFrom, float inTo, double inSeconds, std::function<void(float)> inStep);
	static Tween Whole(int inFrom, int inTo, double inSeconds, std::function<void(int)> inStep);
	static Tween Colors(const Color& inFrom, const Color& inTo, double inSeconds,
	                    std::function<void(const Color&)> inStep);
	static Tween Vector(const Vector3& inFrom, const Vector3& inTo, double inSeconds,
	                    std::function<void(const Vector3&)> inStep);

	// Start from the object's pose when the tween begins, after its delay. All are in local space, and the object is
	// the target.
	static Tween MoveTo(SceneObject& inObject, const Vector3& inPosition, double inSeconds);
	static Tween RotateTo(SceneObject& inObject, const Quaternion& inRotation, double inSeconds); // shorter arc
	// Interpolate Euler angles in degrees, so that several full turns are possible.
	static Tween TurnTo(SceneObject& inObject, const Vector3& inDegrees, double inSeconds);
	static Tween TurnBy(SceneObject& inObject, const Vector3& inDegrees, double inSeconds);
	// Swings out and back to the start with decreasing strength. The elasticity is the strength to the other side,
	// 0..1.
	static Tween PunchRotation(SceneObject& inObject, const Vector3& inDegrees, double inSeconds, int inVibrato = 10,
	                           float inElasticity = 1.0f);
	// Shakes the object around its position with decreasing strength. inSpeed is roughly in radians per second, inReach
	// in units.
	static Tween Shake(SceneObject& inObject, double inSeconds, float inSpeed = 50.0f, float inReach = 10.0f);

	Tween() = default;

	Tween& SetEase(Ease inEase);
	Tween& SetDelay(double inSeconds);                                   // negative values count as 0
	Tween& SetLoops(int inCount, TweenLoop inLoop = TweenLoop::Restart); // -1: endless
	Tween& SetUnscaled();                                                // independent of the game's time scale
	// The tween ends when its target is destroyed. Also used by `StopAll` and `IsAnyAlive`.
	Tween& SetTarget(const Trackable& inTarget);
	Tween& OnCompleted(std::function<void()> inAction);

	// True until it has ended, also during its delay and while it is paused.
	bool IsAlive() const;
	void SetPaused(bool inIsPaused);
	void Stop(TweenEnd inEnd = TweenEnd::Stay);
	// Stops the animation and restores the start value.
	void Rewind();

	static void StopAll(const Trackable& inTarget, TweenEnd inEnd = TweenEnd::Stay);
	static bool IsAnyAlive(const Trackable& inTarget);

	// Advances all tweens. Called by Frame.
	static void StepAll();

private:
	explicit Tween(std::shared_ptr<TweenRun> inRun) : m_Run(std::move(inRun)) {}

	std::shared_ptr<TweenRun> m_Run;
};

} // namespace engine
