#include "game/hud/results/ResultBanner.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/defs/match/ColorDefs.h"
#include "game/fx/audio/MusicManager.h"
#include "game/hud/status/ScreenEffect.h"

namespace
{

const engine::Registration<ResultBanner> RESULT_BANNER_REGISTRATION("ResultBanner");

constexpr float BACKGROUND_ALPHA = 0.125f;

} // namespace

void ResultBanner::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Text", &ResultBanner::m_Text);
	outType.Field("m_Gradient", &ResultBanner::m_Gradient);
	outType.Field("m_BG", &ResultBanner::m_BG);
	outType.Field("m_DetailsGradient", &ResultBanner::m_DetailsGradient);
	outType.Field("m_Details", &ResultBanner::m_Details);
	outType.Field("m_VictoryFX", &ResultBanner::m_VictoryFX);
	outType.Field("m_DefeatFX", &ResultBanner::m_DefeatFX);
}

const engine::Color& ResultBanner::ColorOf(bool inIsWon)
{
	return inIsWon ? ColorDefs::CopBlue : ColorDefs::HeisterRed;
}

void ResultBanner::Show(bool inIsWon, const std::string& inText, const std::string& inDetails)
{
	engine::Color color = ColorOf(inIsWon);
	m_Text->SetText(inText);
	m_Gradient->SetColor(color);
	if (!inDetails.empty())
	{
		m_DetailsGradient->Holder().SetActive(true);
		m_DetailsGradient->SetColor(color);
		m_Details->Holder().SetActive(true);
		m_Details->SetText(inDetails);
	}
	color.A = BACKGROUND_ALPHA;
	m_BG->SetColor(color);
	m_Effects.Stop(); // may still show an earlier, preliminary result
	m_Effects = StartTask(ShowParticleEffects(inIsWon ? m_VictoryFX : m_DefeatFX));
}

engine::Task ResultBanner::ShowParticleEffects(engine::Ref<ScreenEffect> inEffect, bool inHasSound)
{
	co_await engine::Seconds(1.0);
	if (inEffect)
	{
		inEffect->Play();
		if (auto* sound = inHasSound ? inEffect->GetComponent<engine::AudioSource>() : nullptr)
		{
			sound->Play();
			MusicManager::Duck(sound->Clip() != nullptr ? sound->Clip()->Length() : 0.0f);
		}
	}
}
