/*
 * Holds what the team panels share: the color of the total score, the effect played for it and the
 * blanking of label lists. The score label and the effect are used unchecked, so both must be set.
 */
#include "game/hud/results/TeamHUDBase.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/hud/status/ScreenEffect.h"

void TeamHUDBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TotalScore", &TeamHUDBase::m_TotalScore);
	outType.Field("m_Effect", &TeamHUDBase::m_Effect);
	outType.Field("m_Names", &TeamHUDBase::m_Names);
}

void TeamHUDBase::SetTotalScoreColor(const engine::Color& inColor)
{
	m_TotalScore->SetColor(inColor);
}

void TeamHUDBase::PlayScoreFX()
{
	m_Effect->Play();
}

void TeamHUDBase::ResetText(const Labels& inTexts)
{
	for (const engine::Ref<engine::Label>& text : inTexts)
	{
		text->SetText({});
	}
}
