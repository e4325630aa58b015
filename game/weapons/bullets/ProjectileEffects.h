#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <memory>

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
} // namespace engine

class Bullet;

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
