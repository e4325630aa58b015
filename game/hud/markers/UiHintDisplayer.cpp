#include "game/hud/markers/UiHintDisplayer.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/backend/player/ProfileStatistics.h"
#include "game/core/text/TextBase.h"

#include <numeric>

namespace
{

const engine::Registration<UiHintDisplayer> UI_HINT_DISPLAYER_REGISTRATION("UiHintDisplayer");

constexpr int SECONDS_AS_BEGINNER = 4 * 3600;
constexpr double HINT_FADE_SECONDS = 0.5;

} // namespace

void UiHintDisplayer::Describe(engine::TypeDescription& outType)
{
	outType.Field("Message", &UiHintDisplayer::Message);
	outType.Field("HintDuration", &UiHintDisplayer::HintDuration);
}

void UiHintDisplayer::HandleStarted()
{
	Message->SetColor({1.0f, 1.0f, 1.0f, 1.0f});
	SortHints();
}

void UiHintDisplayer::SortHints()
{
	if (_level.empty())
	{
		const bool isBeginner = ProfileStatistics::Current().m_TimePlayed < SECONDS_AS_BEGINNER;
		_level = isBeginner ? "Basic_" : "Advanced_";
		_maxIndex = isBeginner ? 15 : 13;
	}
	_indexes.resize(static_cast<std::size_t>(_maxIndex));
	std::iota(_indexes.begin(), _indexes.end(), 0);
	for (int i = _maxIndex - 1; i > 0; --i)
	{
		std::swap(_indexes[static_cast<std::size_t>(i)],
		          _indexes[static_cast<std::size_t>(engine::Random::Range(0, i + 1))]);
	}
}

void UiHintDisplayer::ShowNewHint()
{
	if (_indexes.empty())
	{
		SortHints();
	}
	Message->SetText(TextLocalization::TextBase::Get("HINTS_" + _level + std::to_string(_indexes.back())));
	_indexes.pop_back();
	StartTask(Fade());
}

engine::Task UiHintDisplayer::Fade()
{
	const auto fade = [this](float inFrom, float inTo) {
		engine::Tween::Number(inFrom, inTo, HINT_FADE_SECONDS, [this](float inAlpha) {
			Message->SetAlpha(inAlpha);
		}).SetTarget(*this);
	};
	fade(0.0f, 1.0f);
	co_await engine::Seconds(HintDuration - HINT_FADE_SECONDS);
	fade(1.0f, 0.0f);
}
