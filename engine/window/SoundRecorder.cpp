#include "engine/window/SoundRecorder.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/window/SoundContext.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <filesystem>

namespace engine
{

namespace
{

constexpr int CHANNELS = 2;
constexpr int BYTES_PER_MOMENT = CHANNELS * static_cast<int>(sizeof(std::int16_t));
// Size of a mixing buffer, as on an output device: the library ramps gain changes over one.
constexpr int PIECE = 1024;

template <class Number>
void Write(std::ostream& outFile, Number inNumber)
{
	outFile.write(reinterpret_cast<const char*>(&inNumber), sizeof(inNumber));
}

void WriteHead(std::ostream& outFile, int inSamples)
{
	const auto bytes = static_cast<std::uint32_t>(inSamples * BYTES_PER_MOMENT);
	outFile.seekp(0);
	outFile << "RIFF";
	Write(outFile, bytes + 36u);
	outFile << "WAVEfmt ";
	Write(outFile, std::uint32_t{16});
	Write(outFile, std::uint16_t{1}); // PCM
	Write(outFile, std::uint16_t{CHANNELS});
	Write(outFile, std::uint32_t{SoundRecorder::FREQUENCY});
	Write(outFile, static_cast<std::uint32_t>(SoundRecorder::FREQUENCY * BYTES_PER_MOMENT));
	Write(outFile, std::uint16_t{BYTES_PER_MOMENT});
	Write(outFile, std::uint16_t{16});
	outFile << "data";
	Write(outFile, bytes);
}

// Returns the folder of a sound: "weapons" for .../Sounds/Weapons/M16_shot.wav.
std::string KindOf(const AudioClip& inClip)
{
	constexpr std::string_view ROOT = "Sounds/";
	const std::string& file = inClip.File();
	const std::size_t begin = file.rfind(ROOT);
	std::string kind = begin == std::string::npos ? "others" : file.substr(begin + ROOT.size());
	kind.resize(std::min(kind.find('/'), kind.size()));
	std::transform(kind.begin(), kind.end(), kind.begin(),
	               [](unsigned char inLetter) { return static_cast<char>(std::tolower(inLetter)); });
	return kind;
}

} // namespace

SoundRecorder::SoundRecorder(std::string inFolder)
    : m_Folder(std::move(inFolder)), m_List(std::filesystem::path(m_Folder) / "sounds.csv"),
      m_Begin(AudioSource::ClockNow())
{
	m_List << "moment,kind,clip,length,cause,seconds,left,gain,pitch,distance\n";
	AudioOutput::OnPlayback.Add(this, &SoundRecorder::Note);
}

SoundRecorder::~SoundRecorder()
{
	AudioOutput::OnPlayback.Remove(this, &SoundRecorder::Note);
	CatchUp();
	for (auto& [kind, track] : m_Tracks)
	{
		WriteHead(track.File, m_Written);
	}
}

void SoundRecorder::Note(const SoundEvent& inEvent)
{
	const AudioClip& clip = inEvent.Clip;
	// Uses the file's name, since the firing loops of guns are cut from the files of their shots.
	m_List << AudioSource::ClockNow() - m_Begin << ',' << KindOf(clip) << ','
	       << std::filesystem::path(clip.File()).stem().string() << ',' << clip.Length() << ','
	       << EnumName(inEvent.Cause) << ',' << inEvent.Seconds << ',' << inEvent.Left << ',' << inEvent.Gain << ','
	       << inEvent.Pitch << ',' << inEvent.Distance << '\n';
}

SoundRecorder::Track* SoundRecorder::TrackOf(const AudioClip& inClip)
{
	const std::string kind = KindOf(inClip);
	const auto found = m_Tracks.find(kind);
	if (found != m_Tracks.end())
	{
		return &found->second;
	}
	Track track{.Context = SoundContext::OpenForRecording(FREQUENCY),
	            .Device = nullptr,
	            .File = std::ofstream(std::filesystem::path(m_Folder) / (kind + ".wav"), std::ios::binary)};
	track.Device = OpenAlDevice::Open(track.Context);
	if (track.Device == nullptr || !track.File)
	{
		Log::Error("Can't record the sounds of " + kind + " to " + m_Folder);
		return nullptr;
	}
	// Fills the file with silence until now.
	WriteHead(track.File, m_Written);
	track.File.seekp(static_cast<std::streamoff>(m_Written) * BYTES_PER_MOMENT, std::ios::cur);
	return &m_Tracks.emplace(kind, std::move(track)).first->second;
}

void SoundRecorder::CatchUp()
{
	const auto due = static_cast<int>(std::lround((AudioSource::ClockNow() - m_Begin) * FREQUENCY));
	while (m_Written < due)
	{
		const int count = std::min(due - m_Written, PIECE);
		for (auto& [kind, track] : m_Tracks)
		{
			const std::vector<std::int16_t> samples = track.Context->Render(count);
			track.File.write(reinterpret_cast<const char*>(samples.data()), count * BYTES_PER_MOMENT);
		}
		m_Written += count;
	}
}

AudioDevice::Voice SoundRecorder::Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
                                        float inDelaySeconds)
{
	CatchUp();
	Track* track = TrackOf(inClip);
	const Voice inner =
	    track != nullptr ? track->Device->Start(inClip, inSettings, inFromSecond, inDelaySeconds) : Voice{0};
	if (inner == 0)
	{
		return 0;
	}
	m_Voices[++m_LastVoice] = {track->Device.get(), inner};
	return m_LastVoice;
}

bool SoundRecorder::Update(Voice inVoice, const VoiceSettings& inSettings)
{
	CatchUp();
	const Playing& playing = m_Voices.at(inVoice);
	const bool goesOn = playing.Device->Update(playing.Inner, inSettings);
	if (!goesOn)
	{
		m_Voices.erase(inVoice);
	}
	return goesOn;
}

void SoundRecorder::Seek(Voice inVoice, float inSecond)
{
	CatchUp();
	const Playing& playing = m_Voices.at(inVoice);
	playing.Device->Seek(playing.Inner, inSecond);
}

void SoundRecorder::SetPaused(Voice inVoice, bool inIsPaused)
{
	CatchUp();
	const Playing& playing = m_Voices.at(inVoice);
	playing.Device->SetPaused(playing.Inner, inIsPaused);
}

void SoundRecorder::Stop(Voice inVoice)
{
	CatchUp();
	const Playing& playing = m_Voices.at(inVoice);
	playing.Device->Stop(playing.Inner);
	m_Voices.erase(inVoice);
}

} // namespace engine
