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
	PingPong, // there and back; each way counts as one
	Add       // goes on from where it came to
};

enum class TweenEnd
{
	Stay,    // where it is, and its completion is not told
	Complete // at its end, and its completion is told before the call returns
};

// A value on its way from here to there:
//
//     Tween::Number(0.0f, 1.0f, 0.4, [this](float inAlpha) { m_Group->SetAlpha(inAlpha); }).SetTarget(*this);
//     Tween::MoveTo(Holder(), {0, 40, 0}, 0.3).SetEase(Ease::BackOut).OnCompleted([] { ... });
//
// It begins with the next step of all tweens, which comes after the frame's updates and waiting tasks; whatever is set
// until then counts. It goes on whether its target is active or not, and ends silently with its target. Dropping this
// handle does not stop it.
class Tween
{
public:
	// Each calls its function at every step, the last time with the end value.
	static Tween Number(float inFrom, float inTo, double inSeconds, std::function<void(float)> inStep);
	static Tween Whole(int inFrom, int inTo, double inSeconds, std::function<void(int)> inStep);
	static Tween Colors(const Color& inFrom, const Color& inTo, double inSeconds,
	                    std::function<void(const Color&)> inStep);
	static Tween Vector(const Vector3& inFrom, const Vector3& inTo, double inSeconds,
	                    std::function<void(const Vector3&)> inStep);

	// From where the object is when the tween begins, after its delay. All are local; the object is the target.
	static Tween MoveTo(SceneObject& inObject, const Vector3& inPosition, double inSeconds);
	static Tween MoveXTo(SceneObject& inObject, float inX, double inSeconds);
	static Tween RotateTo(SceneObject& inObject, const Quaternion& inRotation, double inSeconds); // the short way
	// Euler degrees as plain numbers: also several turns.
	static Tween TurnTo(SceneObject& inObject, const Vector3& inDegrees, double inSeconds);
	static Tween TurnBy(SceneObject& inObject, const Vector3& inDegrees, double inSeconds);
	// Swings out and back to where it was. The elasticity says how far it swings to the other side, 0..1.
	static Tween PunchRotation(SceneObject& inObject, const Vector3& inDegrees, double inSeconds, int inVibrato = 10,
	                           float inElasticity = 1.0f);
	// Trembles around its place and dies down there; the speed is in swings, the reach in units.
	static Tween Shake(SceneObject& inObject, double inSeconds, float inSpeed = 50.0f, float inReach = 10.0f);

	Tween() = default;

	Tween& SetEase(Ease inEase);
	Tween& SetDelay(double inSeconds);                                   // less than 0 is none
	Tween& SetLoops(int inCount, TweenLoop inLoop = TweenLoop::Restart); // -1 never ends
	Tween& SetUnscaled();                                                // goes on whatever the game's clock does
	// For `StopAll` and `IsAnyAlive`.
	Tween& SetTarget(const Trackable& inTarget);
	Tween& OnCompleted(std::function<void()> inAction);

	// Until it has ended, also while it waits or is paused.
	bool IsAlive() const;
	void SetPaused(bool inIsPaused);
	void Stop(TweenEnd inEnd = TweenEnd::Stay);
	// Stops it where it began.
	void Rewind();

	static void StopAll(const Trackable& inTarget, TweenEnd inEnd = TweenEnd::Stay);
	static bool IsAnyAlive(const Trackable& inTarget);

	// For the frame alone.
	static void StepAll();

private:
	explicit Tween(std::shared_ptr<TweenRun> inRun) : m_Run(std::move(inRun)) {}

	std::shared_ptr<TweenRun> m_Run;
};

} // namespace engine
