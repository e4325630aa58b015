#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{
template <class Record>
class RecordDescription;
}

class LineRenderer2;

// 3D gradient noise between -1 and 1, with a pattern of its own for each seed.
class PerlinNoise
{
public:
	explicit PerlinNoise(std::uint64_t inSeed);
	float At(const engine::Vector3& inPlace) const;

private:
	float Gradient(int inX, int inY, int inZ, const engine::Vector3& inWay) const;

	std::array<std::uint8_t, 256> m_Order{};
};

// A plasma beam along a path, distorted by noise that increases with the distance. The shooter sets the path and calls
// `UpdateInternal` once per frame.
class PlasmaBolt final : public engine::Component
{
public:
	// A point of the path, and its position along the path from 0 to 1.
	struct RangeHolder
	{
		float m_FromT = 0.0f;
		engine::Vector3 m_Position;

		static void Describe(engine::RecordDescription<RangeHolder>& outRecord);
	};

	PlasmaBolt();
	~PlasmaBolt() override;

	// At least two points, in order.
	void SetTransitionPoints(std::vector<RangeHolder> inPoints) { m_TransitionPoints = std::move(inPoints); }
	void UpdateInternal(float inMaxRayLength);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	engine::Vector3 GetPosition(float inAlong) const;

	int m_Zigs = 100;
	float m_Speed = 1.0f;
	float m_Scale = 1.0f;
	std::vector<RangeHolder> m_TransitionPoints;
	engine::Ref<LineRenderer2> m_LineRenderer;
	std::unique_ptr<PerlinNoise> m_Noise;
};
