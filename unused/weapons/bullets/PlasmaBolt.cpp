#include "unused/weapons/bullets/PlasmaBolt.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "unused/fx/weapons/LineRenderer2.h"

#include <cmath>
#include <numeric>

using engine::Vector3;

namespace
{

const engine::Registration<PlasmaBolt> PLASMA_BOLT_REGISTRATION("PlasmaBolt");

float Soften(float inValue)
{
	return inValue * inValue * inValue * (inValue * (inValue * 6.0f - 15.0f) + 10.0f);
}

} // namespace

// --- Perlin noise ---

PerlinNoise::PerlinNoise(std::uint64_t inSeed)
{
	std::iota(m_Order.begin(), m_Order.end(), std::uint8_t{0});
	engine::RandomSource random(inSeed);
	for (std::size_t i = m_Order.size() - 1; i > 0; --i)
	{
		std::swap(m_Order[i], m_Order[static_cast<std::size_t>(random.Range(0, static_cast<int>(i) + 1))]);
	}
}

float PerlinNoise::Gradient(int inX, int inY, int inZ, const Vector3& inWay) const
{
	const auto next = [this](int inValue) {
		return static_cast<int>(m_Order[static_cast<std::size_t>(inValue & 255)]);
	};
	const int corner = next(next(next(inX) + inY) + inZ) & 15;
	const float first = corner < 8 ? inWay.X : inWay.Y;
	const float second = corner < 4 ? inWay.Y : corner == 12 || corner == 14 ? inWay.X : inWay.Z;
	return ((corner & 1) != 0 ? -first : first) + ((corner & 2) != 0 ? -second : second);
}

float PerlinNoise::At(const Vector3& inPlace) const
{
	const Vector3 cell{std::floor(inPlace.X), std::floor(inPlace.Y), std::floor(inPlace.Z)};
	const Vector3 inside = inPlace - cell;
	const auto corner = [&](int inX, int inY, int inZ) {
		const Vector3 offset{static_cast<float>(inX), static_cast<float>(inY), static_cast<float>(inZ)};
		return Gradient(static_cast<int>(cell.X) + inX, static_cast<int>(cell.Y) + inY, static_cast<int>(cell.Z) + inZ,
		                inside - offset);
	};
	const float x = Soften(inside.X);
	const auto row = [&](int inY, int inZ) { return engine::Lerp(corner(0, inY, inZ), corner(1, inY, inZ), x); };
	const float y = Soften(inside.Y);
	return engine::Lerp(engine::Lerp(row(0, 0), row(1, 0), y), engine::Lerp(row(0, 1), row(1, 1), y), Soften(inside.Z));
}

// --- The beam ---

PlasmaBolt::PlasmaBolt() = default;
PlasmaBolt::~PlasmaBolt() = default;

void PlasmaBolt::RangeHolder::Describe(engine::RecordDescription<RangeHolder>& outRecord)
{
	outRecord.Field("m_FromT", &RangeHolder::m_FromT);
	outRecord.Field("m_Position", &RangeHolder::m_Position);
}

void PlasmaBolt::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Zigs", &PlasmaBolt::m_Zigs);
	outType.Field("m_Speed", &PlasmaBolt::m_Speed);
	outType.Field("m_Scale", &PlasmaBolt::m_Scale);
	outType.Field("m_TransitionPoints", &PlasmaBolt::m_TransitionPoints);
}

void PlasmaBolt::HandleCreated()
{
	m_LineRenderer = GetComponent<LineRenderer2>();
	m_LineRenderer->useWorldSpace = true;
	m_LineRenderer->SetVertexCount(m_Zigs);
	m_Noise = std::make_unique<PerlinNoise>(static_cast<std::uint64_t>(InstanceId()));
}

void PlasmaBolt::UpdateInternal(float inMaxRayLength)
{
	if (m_TransitionPoints.size() < 2)
	{
		return;
	}
	const auto time = static_cast<float>(std::fmod(engine::Time::Now(), 3600.0)) * m_Speed;
	for (int i = 0; i < m_Zigs; ++i)
	{
		const float along = static_cast<float>(i) / static_cast<float>(m_Zigs);
		const Vector3 place = GetPosition(along);
		const auto noise = [&](float inFactor) { return m_Noise->At(place + Vector3::One() * (time * inFactor)); };
		const Vector3 offset{noise(0.1365143f), noise(1.21688f), noise(2.5564f)};
		m_LineRenderer->SetPosition(i, place + offset * (m_Scale * along), inMaxRayLength);
	}
}

Vector3 PlasmaBolt::GetPosition(float inAlong) const
{
	std::size_t next = 1;
	while (next + 1 < m_TransitionPoints.size() && inAlong >= m_TransitionPoints[next].m_FromT)
	{
		++next;
	}
	const RangeHolder& from = m_TransitionPoints[next - 1];
	const RangeHolder& to = m_TransitionPoints[next];
	return Lerp(from.m_Position, to.m_Position, (inAlong - from.m_FromT) / (to.m_FromT - from.m_FromT));
}
