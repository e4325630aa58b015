#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <optional>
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
	std::optional<engine::Color> m_OpenColor; // of the circle, from the template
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
