#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Label;
}

struct ReceivedRankPoints;
class UiRankStars;

// The player's own rank on the emblem below it, with its stars.
class UiRankView final : public engine::Component
{
public:
	void UpdatedRankPoints(ReceivedRankPoints inPoints);
	void UpdateElitePosition(int inPosition);

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> Wins; // may be missing
	engine::Ref<UiRankStars> RanEmblem;
};

// The name of the player's rank, in its colour.
class UiRankTextUpdate final : public engine::Component
{
public:
	void UpdatedRankPoints(ReceivedRankPoints inPoints);
	void UpdateElitePosition(int inPosition);
	// Into anybody's label.
	static void SetRankName(engine::Label& outText);

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleLocalized() { SetRankName(*Text); }

	engine::Ref<engine::Label> Text;
};
