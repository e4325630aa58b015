#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

#include <map>
#include <set>
#include <string>

class SpeechSoundSource;

namespace engine
{
struct SoundEvent;
}

// Writes down what its player sees and hears of a match, one line at each change, so that a test can hold it against
// the rules: "Diary RoundOne 60 says Marlow/OneMinLeft_1". The number is what the match's clock has left.
class MatchDiary final : public engine::Component
{
public:
	void HandleStarted() override;

private:
	engine::Task Write();
	void NoteScreens();
	void NoteLabels();
	void NoteVoices();
	void NoteMusic();
	void NoteView();
	void NoteDrills();
	void NoteSound(const engine::SoundEvent& inEvent);
	// Only when it is not what was there before.
	void NoteChange(const std::string& inKind, const std::string& inText);

	std::map<std::string, std::string> m_Last; // by kind
	std::set<std::string> m_Screens;
	std::map<SpeechSoundSource*, std::string> m_Voices; // what each of them is saying
};
