#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <string>

namespace engine
{

struct WebAnswer
{
	int Status = 0;    // 200 when all is well
	std::string Error; // why there is no answer at all; empty when there is one
	std::string Text;
};

// Asks a web address without holding up the frames:
//
//     engine::WebRequest request("https://...");
//     co_await request;
//     Use(request.Answer().Text);
class WebRequest final : public TaskWait
{
public:
	// Seconds for all of it.
	explicit WebRequest(const std::string& inUrl, double inTimeLimit = 30.0);
	~WebRequest() override;

	const WebAnswer& Answer() const { return m_Answer; }

	bool IsDue() override;

private:
	struct Transfer;

	std::unique_ptr<Transfer> m_Transfer;
	WebAnswer m_Answer;
};

} // namespace engine
