#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Image;
}

// Icon for one of the day's wins.
class UiInfamyDailyStep final : public engine::Component
{
public:
	enum class EInfamyStepState : int
	{
		Empty = 0,
		Full = 1,     // won
		Completed = 2 // reward claimed
	};

	void SetState(EInfamyStepState inState);

	static void Describe(engine::TypeDescription& outType);

private:
	EInfamyStepState State = EInfamyStepState::Empty;
	engine::Ref<engine::SceneObject> FullImg;
	engine::Ref<engine::SceneObject> CompletedImg;
	engine::Ref<engine::Image> Circle;
};

// The day's wins in a row.
class UiInfamyDailyPath final : public engine::Component
{
public:
	void SetupPath();

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<UiInfamyDailyStep>> Steps;
};
