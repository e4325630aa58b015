#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <vector>

namespace engine
{
class Label;
}

class ScreenEffect;

// A team's panel on the result screens.
class TeamHUDBase : public engine::Component
{
public:
	virtual void ResetAll() = 0;

	void SetTotalScoreColor(const engine::Color& inColor);
	// For the winner of the round.
	void PlayScoreFX();
	engine::Label* TotalScore() const { return m_TotalScore.Get(); }

	// Derived classes that override it must call the base version.
	static void Describe(engine::TypeDescription& outType);

protected:
	using Labels = std::vector<engine::Ref<engine::Label>>;

	engine::Ref<engine::Label> m_TotalScore;
	engine::Ref<ScreenEffect> m_Effect;
	Labels m_Names;

	// --- Not called yet ---
	static void ResetText(const Labels& inTexts);
};
