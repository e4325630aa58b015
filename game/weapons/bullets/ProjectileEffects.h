#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <array>
#include <memory>
#include <vector>

namespace DestructionDefs
{
struct RaycastHit;
}

namespace engine
{
class Light;
class Material;
class Renderer;
class TrailRenderer;
template <class Record>
class RecordDescription;
} // namespace engine

class Bullet;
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

// Widens the trail on the same object and fades it out, within the lifetime of a trail point.
class TrailStretch final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override { ++m_TaskID; }

private:
	engine::Task Stretch(int inTaskID);

	float m_StartWidthIncreaseMultiplier = 1.0f;
	float m_EndWidthIncreaseMultiplier = 1.0f;
	engine::Ref<engine::TrailRenderer> m_TrailRenderer;
	std::shared_ptr<engine::Material> m_Material;
	float m_OriginalStartWidth = 0.0f;
	float m_OriginalEndWidth = 0.0f;
	engine::Color m_OriginalColor;
	int m_TaskID = 0;
};

// Fades out a part of a bullet after a hit or at the end of the flight.
class FadeAfterHit : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	// The object that is shown and hidden.
	virtual engine::SceneObject* TargetSceneObject() const = 0;
	virtual void SetShare(float inShare) = 0;
	virtual void Show();

	float m_Duration = 1.0f;
	int m_TaskID = 0;

private:
	void HandleHit(Bullet&, const DestructionDefs::RaycastHit*, bool);
	engine::Task Fade(int inTaskID);

	engine::Ref<Bullet> m_Bullet;
};

class TurnLightAfterHit final : public FadeAfterHit
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	engine::SceneObject* TargetSceneObject() const override;
	void SetShare(float inShare) override;

private:
	engine::Ref<engine::Light> m_TargetLight;
	float m_OriginalIntensity = 0.0f;
};

class TurnRendererAfterHit final : public FadeAfterHit
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	engine::SceneObject* TargetSceneObject() const override;
	void SetShare(float inShare) override;
	void Show() override;

private:
	engine::Task ShowLater(int inTaskID);

	engine::Ref<engine::Renderer> m_TargetRenderer;
	float m_TurnOnAfter = 0.0f; // seconds; a hit shows it earlier
	std::shared_ptr<engine::Material> m_TargetMaterial;
	engine::Color m_OriginalColor;
};
