#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Label;
}

struct ReceivedRankPoints;
class UiRankStars;

// Shows the local player's rank and stars on the emblem among its children.
class UiRankView final : public engine::Component
{
public:
	void UpdatedRankPoints(ReceivedRankPoints inPoints);
	void UpdateElitePosition(int inPosition);

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> Wins; // optional
	engine::Ref<UiRankStars> RanEmblem;
};

// The name of the player's rank, in its colour.
class UiRankTextUpdate final : public engine::Component
{
public:
	void UpdatedRankPoints(ReceivedRankPoints inPoints);
	void UpdateElitePosition(int inPosition);
	// Writes the rank's name into any label.
	static void SetRankName(engine::Label& outText);

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleLocalized() { SetRankName(*Text); }

	engine::Ref<engine::Label> Text;
};
