#pragma once

#include <compare>

// Timers on the game clock:
//
//     TimeManipulation::TimedObjectNotCompensate fade(2.0f);
//     while (engine::Time::Now() < fade)
//     {
//         SetAlpha(1.0f - fade.Normalized01());
//         co_await engine::NextFrame();
//     }
namespace TimeManipulation
{

class TimedObject
{
public:
	virtual ~TimedObject() = default;

	// Restarts the timer now.
	void RestartTime(float inDuration);

	// The time at which it runs out. Comparisons and the subtraction use it, too.
	double Value() const { return ComputeTime(); }
	// Elapsed fraction of the duration; can exceed 1.
	float Normalized() const { return ComputeNormalizedTime(); }
	float Normalized01() const { return ComputeNormalizedTime01(); }

	virtual double ComputeTime() const = 0;
	virtual float ComputeNormalizedTime() const = 0;
	virtual float ComputeNormalizedTime01() const = 0;
	virtual float ComputeNormalizedBy(float inNormalizedBy) const = 0;

	friend std::partial_ordering operator<=>(const TimedObject& inTimer, double inTime)
	{
		return inTimer.ComputeTime() <=> inTime;
	}
	friend double operator-(const TimedObject& inTimer, double inTime) { return inTimer.ComputeTime() - inTime; }

	// --- Not called yet ---
	// For timers that compensate for delays; the timers in this file do not.
	virtual void UpdateTimePassed(float, float, float) {}

protected:
	// A timer that wasn't started counts as run out.
	TimedObject() = default;
	explicit TimedObject(float inDuration) { RestartTime(inDuration); }

	double m_StartTime = 0.0;
	float m_Duration = 0.0f;
	float m_TimeLeft = -0.001f;
};

// Timer that runs out once its duration has passed on the game clock.
class TimedObjectNotCompensate final : public TimedObject
{
public:
	TimedObjectNotCompensate() = default;
	explicit TimedObjectNotCompensate(float inDuration) : TimedObject(inDuration) {}

	double ComputeTime() const override { return m_StartTime + m_Duration; }
	float ComputeNormalizedTime() const override { return ComputeNormalizedBy(m_Duration); }
	float ComputeNormalizedTime01() const override;
	float ComputeNormalizedBy(float inNormalizedBy) const override;
};

// Timer that never runs out.
class TimedObjectInfinite final : public TimedObject
{
public:
	TimedObjectInfinite();

	double ComputeTime() const override;
	float ComputeNormalizedTime() const override { return 0.0f; }
	float ComputeNormalizedTime01() const override { return 0.0f; }
	float ComputeNormalizedBy(float) const override { return 0.0f; }
};

} // namespace TimeManipulation
