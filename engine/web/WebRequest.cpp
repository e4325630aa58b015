#include "engine/web/WebRequest.h"

#include <curl/curl.h>

namespace engine
{

namespace
{

// Nobody sends the game more than this on purpose.
constexpr std::size_t MAX_LENGTH = 64 * 1024 * 1024;

std::size_t Append(char* inBytes, std::size_t, std::size_t inCount, void* outText)
{
	std::string& text = *static_cast<std::string*>(outText);
	if (text.size() + inCount > MAX_LENGTH)
	{
		return 0; // ends the transfer
	}
	text.append(inBytes, inCount);
	return inCount;
}

} // namespace

struct WebRequest::Transfer
{
	CURLM* Crowd = curl_multi_init();
	CURL* One = curl_easy_init();

	Transfer() = default;
	Transfer(const Transfer&) = delete;
	~Transfer()
	{
		curl_multi_remove_handle(Crowd, One);
		curl_easy_cleanup(One);
		curl_multi_cleanup(Crowd);
	}
};

WebRequest::WebRequest(const std::string& inUrl, double inTimeLimit)
    : TaskWait(Phase::Frame), m_Transfer(std::make_unique<Transfer>())
{
	CURL* transfer = m_Transfer->One;
	curl_easy_setopt(transfer, CURLOPT_URL, inUrl.c_str());
	curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
	curl_easy_setopt(transfer, CURLOPT_FOLLOWLOCATION, 1L);
	curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
	curl_easy_setopt(transfer, CURLOPT_TIMEOUT_MS, static_cast<long>(inTimeLimit * 1000.0));
	curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, Append);
	curl_easy_setopt(transfer, CURLOPT_WRITEDATA, &m_Answer.Text);
	curl_multi_add_handle(m_Transfer->Crowd, transfer);
}

WebRequest::~WebRequest() = default;

bool WebRequest::IsDue()
{
	int running = 0;
	curl_multi_perform(m_Transfer->Crowd, &running);
	int left = 0;
	const CURLMsg* message = curl_multi_info_read(m_Transfer->Crowd, &left);
	if (message == nullptr || message->msg != CURLMSG_DONE)
	{
		return false;
	}
	long status = 0;
	curl_easy_getinfo(m_Transfer->One, CURLINFO_RESPONSE_CODE, &status);
	m_Answer.Status = static_cast<int>(status);
	if (message->data.result != CURLE_OK)
	{
		m_Answer.Error = curl_easy_strerror(message->data.result);
	}
	return true;
}

} // namespace engine
