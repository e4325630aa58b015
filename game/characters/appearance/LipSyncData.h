#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Lip sync data: the phonemes of a voice line and their times. Each line of the text file holds one: "120;260;AA", from
// and to in milliseconds.
class LipSyncData
{
public:
	enum class LipState
	{
		Rest = 0,
		IY,
		IH,
		EH,
		AE,
		AH,
		UW,
		UH,
		AA,
		AO,
		EY,
		AY,
		OY,
		AW,
		OW,
		l,
		r,
		y,
		w,
		ER,
		m,
		n,
		NG,
		CH,
		j,
		DH,
		b,
		d,
		g,
		p,
		t,
		k,
		z,
		ZH,
		v,
		f,
		TH,
		s,
		SH,
		h
	};
	struct LipSyncFrame
	{
		float m_StartTime = 0.0f; // seconds
		float m_EndTime = 0.0f;
		LipState m_Lip = LipState::Rest;
	};

	// Returns nullptr and logs it if the file is missing or contains no phonemes.
	static std::shared_ptr<LipSyncData> FromResource(const std::string& inPath);
	static std::shared_ptr<LipSyncData> FromString(const std::string& inText);

	float Length() const { return m_AllFrames.empty() ? 0.0f : m_AllFrames.back().m_EndTime; }
	const std::vector<LipSyncFrame>& Frames() const { return m_AllFrames; }
	// For playback: moves on by at most one phoneme per call, so it lags briefly after a jump ahead.
	LipState EvalTime(float inSeconds);

private:
	bool Parse(const std::string& inText);
	void ParseLine(const std::string& inLine);

	std::vector<LipSyncFrame> m_AllFrames;
	std::size_t m_CurrentFrame = 0;
};
