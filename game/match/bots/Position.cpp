#include "game/match/bots/Position.h"

#include "engine/core/SceneObject.h"
#include "engine/maths/Scalar.h"

#include <algorithm>
#include <cmath>

using engine::Vector3;

namespace
{

constexpr std::size_t LAST_POSITION_COUNT = 30;
// Metres between two records. A larger distance means another target or a teleport, and clears the history.
constexpr float MAX_STEP_DISTANCE = 1.0f;
// Below this predictability, the aim stays at the average of the recorded positions.
constexpr float LOWER_PREDICTABILITY_LIMIT = 0.25f;
// Change of speed, in metres per record, that counts as fully unpredictable.
constexpr float MAXIMAL_CONSIDERED_SPEED = 6.0f;
// Metres. Shorter steps count as standing still.
constexpr float TOO_SMALL = 0.1f;
constexpr float NORMALIZATION_VALUE = 0.85f;
constexpr float NORMALIZATION_INTERVAL = 1.0f - NORMALIZATION_VALUE;

void AddBounded(std::vector<Vector3>& outHistory, const Vector3& inValue)
{
	if (outHistory.size() == LAST_POSITION_COUNT)
	{
		outHistory.erase(outHistory.begin());
	}
	outHistory.push_back(inValue);
}

// Mean over pairs of steps. Returns inWithout if there are none.
template <class Function>
float MeanOfPairs(const std::vector<Vector3>& inSteps, float inWithout, Function inMeasure)
{
	float sum = 0.0f;
	int count = 0;
	for (std::size_t i = 0; i + 1 < inSteps.size(); i += 2)
	{
		sum += inMeasure(inSteps[i], inSteps[i + 1]);
		++count;
	}
	return count > 0 ? sum / static_cast<float>(count) : inWithout;
}

float Normalize(float inPredictability)
{
	const float above = std::max(engine::Clamp01(inPredictability) - NORMALIZATION_VALUE, 0.0f);
	return std::max(above / NORMALIZATION_INTERVAL - Position::PredictabilityPenalization, 0.0f);
}

} // namespace

Position::Position(engine::SceneObject& inTransform, const Vector3& inOffset)
    : m_StoredPosition(inOffset), m_Transform(inTransform)
{
}

Vector3 Position::Point() const
{
	return m_Transform ? m_Transform->Position() + m_StoredPosition : m_StoredPosition;
}

void Position::SetPoint(const Vector3& inPoint)
{
	m_StoredPosition = inPoint;
	if (HasLatency())
	{
		Remember(inPoint);
	}
}

void Position::SetTransform(engine::SceneObject* inTransform)
{
	m_Transform = inTransform;
	if (HasLatency() && inTransform != nullptr)
	{
		Remember(inTransform->Position());
	}
}

void Position::Set(const Vector3& inPoint)
{
	m_Transform = nullptr;
	SetPoint(inPoint);
}

void Position::Set(engine::SceneObject* inTransform, bool inUsesLatency)
{
	if (inTransform == nullptr)
	{
		// A bot that keeps firing aims at the last position of its target, which may have been destroyed.
		m_StoredPosition = m_Transform || m_LastPositions.empty() ? Point() : m_LastPositions.back();
		m_Transform = nullptr;
		return;
	}
	m_Transform = inTransform;
	m_StoredPosition = {};
	if (LatencyPermittedForBots && (UseAimLatency || inUsesLatency))
	{
		Remember(inTransform->Position());
	}
}

bool Position::operator==(const Position& inOther) const
{
	return this == &inOther || (Point() == inOther.Point() && GetTransform() == inOther.GetTransform());
}

std::string Position::ToString() const
{
	if (m_Transform)
	{
		return m_Transform->Name();
	}
	const Vector3 point = Point();
	return "(" + std::to_string(point.X) + ", " + std::to_string(point.Y) + ", " + std::to_string(point.Z) + ")";
}

// --- Aim latency ---

void Position::Remember(const Vector3& inPoint)
{
	if (!m_LastPositions.empty() && engine::Distance(m_LastPositions.back(), inPoint) > MAX_STEP_DISTANCE)
	{
		m_LastPositions.clear();
		m_LastVelocities.clear();
	}
	if (inPoint.SquaredLength() != 0.0f)
	{
		AddBounded(m_LastPositions, inPoint);
	}
	if (m_LastPositions.size() >= 2)
	{
		AddBounded(m_LastVelocities, m_LastPositions.back() - m_LastPositions[m_LastPositions.size() - 2]);
	}
}

Vector3 Position::AimPoint() const
{
	// Before the first record, the aim has no latency.
	return HasLatency() && !m_LastPositions.empty() ? DelayedAimPoint() : Point();
}

Vector3 Position::DelayedAimPoint() const
{
	const float lean = (Normalize(DirectionPredictability()) + Normalize(VelocityPredictability())) * 0.5f;
	return lean < LOWER_PREDICTABILITY_LIMIT ? Center() : engine::Lerp(Center(), Point(), lean);
}

Vector3 Position::Center() const
{
	Vector3 sum;
	for (const Vector3& point : m_LastPositions)
	{
		sum += point;
	}
	return sum / static_cast<float>(m_LastPositions.size());
}

float Position::DirectionPredictability() const
{
	return MeanOfPairs(m_LastVelocities, 0.0f, [](const Vector3& inA, const Vector3& inB) {
		const bool isStanding = inA.Length() <= TOO_SMALL && inB.Length() <= TOO_SMALL;
		return isStanding ? 1.0f : engine::Dot(inA.Normalized(), inB.Normalized());
	});
}

float Position::VelocityPredictability() const
{
	if (m_LastPositions.size() < 2)
	{
		return 0.0f;
	}
	const float change = MeanOfPairs(m_LastVelocities, 0.0f, [](const Vector3& inA, const Vector3& inB) {
		return std::abs(inA.Length() - inB.Length());
	});
	return engine::Clamp01(1.0f - change / MAXIMAL_CONSIDERED_SPEED);
}
