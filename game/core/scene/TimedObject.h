#pragma once

#include <compare>

// Timers on the game's clock:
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

	// Starts again now.
	void RestartTime(float inDuration);

	// The point in time at which it runs out; comparisons and the subtraction take the timer as that point.
	double Value() const { return ComputeTime(); }
	// How much of the duration is over; goes on beyond 1.
	float Normalized() const { return ComputeNormalizedTime(); }
	float Normalized01() const { return ComputeNormalizedTime01(); }

	virtual double ComputeTime() const = 0;
	virtual float ComputeNormalizedTime() const = 0;
	virtual float ComputeNormalizedTime01() const = 0;
	virtual float ComputeNormalizedBy(float inNormalizedBy) const = 0;
	// For timers whose time is made up for a delay; none of those here is.
	virtual void UpdateTimePassed(float, float, float) {}

	friend std::partial_ordering operator<=>(const TimedObject& inTimer, double inTime)
	{
		return inTimer.ComputeTime() <=> inTime;
	}
	friend double operator-(const TimedObject& inTimer, double inTime) { return inTimer.ComputeTime() - inTime; }

protected:
	// Not started: it counts as run out.
	TimedObject() = default;
	explicit TimedObject(float inDuration) { RestartTime(inDuration); }

	double m_StartTime = 0.0;
	float m_Duration = 0.0f;
	float m_TimeLeft = -0.001f;
};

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

// Never runs out.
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
