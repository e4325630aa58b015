#pragma once

#include "game/core/scene/OneShotComponent.h"

#include <vector>

namespace engine
{
class Light;
template <class Record>
class RecordDescription;
} // namespace engine

namespace Lumora
{

class LightMapRegion;

namespace LumoraEffects
{

class LumoraEffectBase : public OneShotComponent
{
};

// Strobe light: switches on and off, each for about the configured time.
class LumoraEffectStrobe : public LumoraEffectBase
{
public:
	// Starts the strobe, unless it is already running.
	void DoOneShot() override;
	// Switches the light off, for callers that end the strobe early. Disabling the component only freezes its current
	// state.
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
	float m_OnRandomRange = 0.5f; // maximum deviation from m_OnTime
	float m_OffTime = 2.0f;
	float m_OffRandomRange = 0.5f;
	float m_Duration = 0.0f; // 0: until it is disabled
	bool m_FinishOn = true;
	int m_TaskID = 0; // incremented to stop earlier runs
};

// Strobe that changes the weight of one baked lighting version.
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

// Strobe that switches between two baked lighting versions.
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

// Strobe for real-time lights. Without a list, it uses those on its object and below, at their current intensity.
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

// Sets the lighting of a region when its level starts.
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
	// The region may not have been created yet, so HandleStarted repeats this.
	void HandleEnabled() override;
	void HandleStarted() override { HandleEnabled(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<LightMapRegion> m_LightMapRegion;
	int m_VersionToSet = 0;
};

} // namespace LumoraEffects
} // namespace Lumora
