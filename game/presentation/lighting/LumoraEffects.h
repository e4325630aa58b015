#pragma once

#include "game/core/scene/PlainComponents.h"

#include <vector>

namespace engine
{
class Light;
}

namespace Lumora
{

class LightMapRegion;

namespace LumoraEffects
{

class LumoraEffectBase : public OneShotComponent
{
};

// Flashes: on and off by turns, each for about the time that is set.
class LumoraEffectStrobe : public LumoraEffectBase
{
public:
	// Starts it, unless it runs already.
	void DoOneShot() override;
	// One that is switched off stays as it is at that moment. For who ends it before its time.
	void PutOut() { DoOffAction(); }

	void HandleEnabled() override;
	void HandleDisabled() override { ++m_TaskID; }

	static void Describe(engine::TypeDescription& outType);

protected:
	virtual void DoOnAction() = 0;
	virtual void DoOffAction() = 0;

private:
	engine::Task StartStrobe(int inTaskID);

	float m_OnTime = 1.0f;
	float m_OnRandomRange = 0.5f; // longer or shorter by up to so much
	float m_OffTime = 2.0f;
	float m_OffRandomRange = 0.5f;
	float m_Duration = 0.0f; // 0 for as long as it is on
	bool m_FinishOn = true;
	int m_TaskID = 0; // older runs stop
};

// By the weight of one baked version.
class LumoraEffectStrobeBlending final : public LumoraEffectStrobe
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void DoOnAction() override;
	void DoOffAction() override;

private:
	float m_OnWeight = 1.0f;
	float m_OffWeight = 0.0f;
	engine::Ref<LightMapRegion> m_LightMapRegion;
	int m_LightMapIndex = 0;
};

// By two baked versions.
class LumoraEffectStrobeSwitcher final : public LumoraEffectStrobe
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void DoOnAction() override;
	void DoOffAction() override;

private:
	engine::Ref<LightMapRegion> m_LightMapRegion;
	int m_LightMapOffIndex = 0;
	int m_LightMapOnIndex = 1;
};

// By lights that nobody has baked. Without a list it takes those on its object and below, as bright as they are.
class LumoraEffectStrobeDynamicLight final : public LumoraEffectStrobe
{
public:
	struct LightInfo
	{
		engine::Ref<engine::Light> m_Light;
		float m_OnIntensity = 5.0f;
		float m_OffIntensity = 0.0f;

		static void Describe(engine::RecordDescription<LightInfo>& outRecord);
	};

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

protected:
	void DoOnAction() override;
	void DoOffAction() override;

private:
	std::vector<LightInfo> m_Lights;
};

// How a region looks when its level begins.
class LumoraEffectSetInitialStateBlending final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<LightMapRegion> m_LightMapRegion;
	std::vector<int> m_VersionsToSet;
	float m_InitialWeight = 1.0f;
};

class LumoraEffectSetInitialStateSwitcher final : public engine::Component
{
public:
	// The region may still sleep, so it comes again when all are awake.
	void HandleEnabled() override;
	void HandleStarted() override { HandleEnabled(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<LightMapRegion> m_LightMapRegion;
	int m_VersionToSet = 0;
};

} // namespace LumoraEffects
} // namespace Lumora
