/*
 * Carries web requests out on a thread of its own, so that no frame waits for the network.
 * Web::Send wraps a request into a Transfer and hands it to TransferThread, which starts at the
 * first one. That thread runs the transfers through one curl multi handle, gathers the answers
 * through callbacks and lists what is finished. Web::DeliverResponses then moves the answers into
 * the responses that callers still hold. A mutex guards the lists that both threads use, and a
 * caller cancels by letting go of its response.
 */
#include "engine/platform/WebRequest.h"

#include <curl/curl.h>
#include <openssl/ssl.h>

#include <condition_variable>
#include <list>
#include <mutex>
#include <thread>

#include "engine/language/TextCase.h"
#include "engine/platform/TrustedRoots.h"

Global<std::filesystem::path> TrustedRoots::additional;

/// One request on its way. The transfer thread fills in `answer`; the frame's thread moves it into
/// the response that the caller holds.
struct Transfer {
  WebRequest request;
  // Copied when sending, so that the transfer thread doesn't read the global.
  std::string trustedRoots;
  // Weak, so that the transfer doesn't keep alive what its caller has dropped.
  std::weak_ptr<WebResponse> response;
  WebResponse answer;
  CURL* curl = nullptr;
  curl_slist* headers = nullptr;
  curl_mime* form = nullptr;
  char problem[CURL_ERROR_SIZE] = {};

  ~Transfer() {
    // The handle goes first, as it still refers to the headers and the form.
    curl_easy_cleanup(curl);
    curl_slist_free_all(headers);
    curl_mime_free(form);
  }
};

namespace {

/// Ends the transfer when the answer grows larger than it may.
std::size_t TakeBody(char* bytes, std::size_t, std::size_t size, void* context) {
  auto* transfer = static_cast<Transfer*>(context);
  std::string& body = transfer->answer.body;
  // With a limit of 1000 and 900 bytes there, 100 more fit and 101 don't. An answer other than
  // `size` makes curl stop with CURLE_WRITE_ERROR, which Finish puts into words.
  if (size > transfer->request.largestAnswer - body.size()) return 0;
  body.append(bytes, size);
  return size;
}

std::size_t TakeHeader(char* bytes, std::size_t, std::size_t size, void* transfer) {
  auto& headers = static_cast<Transfer*>(transfer)->answer.headers;
  std::string_view line(bytes, size);
  if (line.starts_with("HTTP/")) headers.clear();  // of a redirect
  std::size_t colon = line.find(':');
  if (colon == line.npos) return size;
  // Header names ignore case, so they are kept in small letters: "Content-Type: text/html" is
  // found under "content-type". A name that comes twice keeps its last value.
  std::string name(line.substr(0, colon));
  std::transform(name.begin(), name.end(), name.begin(),
                 [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
  line.remove_prefix(colon + 1);
  std::size_t from = line.find_first_not_of(" \t"), to = line.find_last_not_of(" \t\r\n");
  headers[name] = from == line.npos ? "" : line.substr(from, to - from + 1);
  return size;
}

/// Ends the transfer when the caller has let go of the response.
int TakeProgress(void* transfer, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
  std::shared_ptr<WebResponse> response = static_cast<Transfer*>(transfer)->response.lock();
  if (!response) return 1;
  // The total is 0 while the size is unknown.
  if (total > 0) response->progress = float(now) / float(total);
  return 0;
}

CURLcode TrustMore(CURL*, void* context, void* transfer) {
  const std::string& roots = static_cast<Transfer*>(transfer)->trustedRoots;
  X509_STORE* store = SSL_CTX_get_cert_store(static_cast<SSL_CTX*>(context));
  // Adds to the certificates already in the store; a file that can't be loaded fails the
  // connection.
  return X509_STORE_load_locations(store, roots.c_str(), nullptr) ? CURLE_OK
                                                                  : CURLE_SSL_CACERT_BADFILE;
}

void AddForm(Transfer& transfer) {
  transfer.form = curl_mime_init(transfer.curl);
  for (const WebRequest::FormPart& part : transfer.request.form) {
    curl_mimepart* to = curl_mime_addpart(transfer.form);
    curl_mime_name(to, part.name.c_str());
    // The length goes along, so the content may hold zero bytes.
    curl_mime_data(to, part.content.data(), part.content.size());
    if (!part.fileName.empty()) curl_mime_filename(to, part.fileName.c_str());
    if (!part.contentType.empty()) curl_mime_type(to, part.contentType.c_str());
  }
  curl_easy_setopt(transfer.curl, CURLOPT_MIMEPOST, transfer.form);
}

/// Who asks with credentials means this server, and no other.
bool HasCredentials(const WebRequest& request) {
  return std::ranges::any_of(request.headers, [](const auto& header) {
    return AsciiLower(header.first) == "authorization";
  });
}

// Curl keeps pointers to the transfer, its body, its error buffer and its lists, so the transfer
// must stay at its address until the handle is gone. Passing it on by unique_ptr sees to that.
void Prepare(Transfer& transfer) {
  const WebRequest& request = transfer.request;
  CURL* curl = transfer.curl = curl_easy_init();
  curl_easy_setopt(curl, CURLOPT_PRIVATE, &transfer);
  curl_easy_setopt(curl, CURLOPT_URL, request.address.c_str());
  curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https,file");
  const bool isPlain = AsciiLower(request.address).starts_with("http:");
  // A redirect can't lead to a local file, and one from https can't fall back to http.
  curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, isPlain ? "http,https" : "https");
  // Without following, a 3xx status comes back as the answer itself.
  curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, HasCredentials(request) ? 0L : 1L);
  curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 10L);
  // Curl must not use signals for its timeouts in a program with several threads.
  curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
  curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT_MS, 30'000L);
  // Less than one byte a second for longestStall seconds ends the transfer, which then counts as
  // timed out.
  curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
  curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, long(request.longestStall));
  curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, transfer.problem);
  curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &TakeBody);
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, &transfer);
  curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, &TakeHeader);
  curl_easy_setopt(curl, CURLOPT_HEADERDATA, &transfer);
  // Without this curl never calls TakeProgress, and a dropped response would not end its transfer.
  curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
  curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, &TakeProgress);
  curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &transfer);
  if (!transfer.trustedRoots.empty()) {
    curl_easy_setopt(curl, CURLOPT_SSL_CTX_FUNCTION, &TrustMore);
    curl_easy_setopt(curl, CURLOPT_SSL_CTX_DATA, &transfer);
  }
  if (!request.form.empty()) {
    AddForm(transfer);
  } else if (!request.body.empty() || request.method == "POST") {
    // POSTFIELDS turns the request into a POST and doesn't copy the body. A POST without a body
    // comes here too, so that it is sent with length 0.
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
  }
  if (!request.method.empty()) {
    // Changes only the word that is sent: "PUT" with a body still goes the way of a POST.
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
  }
  for (const auto& [name, value] : request.headers) {
    transfer.headers = curl_slist_append(transfer.headers, (name + ": " + value).c_str());
  }
  curl_easy_setopt(curl, CURLOPT_HTTPHEADER, transfer.headers);
}

/// The thread that moves the bytes. Lives as long as the process.
class TransferThread {
 public:
  static TransferThread& Get() {
    static TransferThread thread;
    return thread;
  }
  /// Nobody has sent a request yet.
  static bool Idle() { return !started_; }

  void Start(std::unique_ptr<Transfer> transfer) {
    {
      std::lock_guard lock(mutex_);
      fresh_.push_back(std::move(transfer));
    }
    // Ends the poll in Run at once, which may otherwise sleep for up to 60 s.
    curl_multi_wakeup(multi_);
  }

  std::vector<std::unique_ptr<Transfer>> TakeFinished() {
    std::lock_guard lock(mutex_);
    return std::exchange(finished_, {});
  }

 private:
  TransferThread() {
    started_ = true;
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Run(); });
  }
  ~TransferThread() {
    {
      std::lock_guard lock(mutex_);
      ending_ = true;
    }
    curl_multi_wakeup(multi_);
    thread_.join();
    // The thread has ended, so running_ may be touched here. Curl wants the handles taken out
    // before they and the multi handle are cleaned up.
    for (auto& transfer : running_) curl_multi_remove_handle(multi_, transfer->curl);
    running_.clear();
    curl_multi_cleanup(multi_);
  }

  void Run() {
    while (TakeFresh()) {
      int count = 0;
      curl_multi_perform(multi_, &count);
      while (CURLMsg* message = curl_multi_info_read(multi_, &count)) {
        // Finish gets the values and not the message, which dies when the handle is removed.
        if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
      }
      // While something runs, a look now and then finds out that its caller has let go of it.
      curl_multi_poll(multi_, nullptr, 0, running_.empty() ? 60'000 : 500, nullptr);
    }
  }

  bool TakeFresh() {
    std::lock_guard lock(mutex_);
    for (auto& transfer : std::exchange(fresh_, {})) {
      Prepare(*transfer);
      curl_multi_add_handle(multi_, transfer->curl);
      running_.push_back(std::move(transfer));
    }
    return !ending_;
  }

  void Finish(CURL* curl, CURLcode result) {
    curl_multi_remove_handle(multi_, curl);
    auto place = std::find_if(running_.begin(), running_.end(),
                              [&](const auto& transfer) { return transfer->curl == curl; });
    std::unique_ptr<Transfer> transfer = std::move(*place);
    running_.erase(place);
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    transfer->answer.status = int(status);
    transfer->answer.timedOut = result == CURLE_OPERATION_TIMEDOUT;
    if (result != CURLE_OK) {
      transfer->answer.error =
          transfer->problem[0] ? transfer->problem : curl_easy_strerror(result);
    }
    if (result == CURLE_WRITE_ERROR) transfer->answer.error = "The answer is too large";
    std::lock_guard lock(mutex_);
    finished_.push_back(std::move(transfer));
  }

  static inline bool started_ = false;
  CURLM* multi_ = nullptr;
  std::list<std::unique_ptr<Transfer>> running_;  // the thread's own
  std::mutex mutex_;
  std::vector<std::unique_ptr<Transfer>> fresh_, finished_;
  bool ending_ = false;
  std::thread thread_;
};

}  // namespace

Ref<const WebResponse> Web::Send(WebRequest request) {
  auto response = std::make_shared<WebResponse>();
  auto transfer = std::make_unique<Transfer>();
  transfer->request = std::move(request);
  transfer->trustedRoots = TrustedRoots::additional.string();
  transfer->response = response;
  TransferThread::Get().Start(std::move(transfer));
  return std::shared_ptr<const WebResponse>(std::move(response));
}

Wait Web::Done(Ref<const WebResponse> response) {
  return Until([response] { return response->done; });
}

void Web::DeliverResponses() {
  // Otherwise Get would start the thread in a program that never sends.
  if (TransferThread::Idle()) return;
  for (const auto& transfer : TransferThread::Get().TakeFinished()) {
    std::shared_ptr<WebResponse> response = transfer->response.lock();
    if (!response) continue;
    response->status = transfer->answer.status;
    response->error = std::move(transfer->answer.error);
    response->timedOut = transfer->answer.timedOut;
    response->headers = std::move(transfer->answer.headers);
    response->body = std::move(transfer->answer.body);
    response->progress = 1;
    // Set last, so that whoever sees `done` finds the rest in place. It is set after a failure as
    // well.
    response->done = true;
  }
}

std::string Web::Escape(std::string_view text) {
  static constexpr char kHex[] = "0123456789ABCDEF";
  std::string escaped;
  for (char c : text) {
    bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                 c == '-' || c == '_' || c == '.' || c == '~';
    if (plain) {
      escaped += c;
    } else {
      // Works byte by byte: a space becomes %20, and "é", in UTF-8 the bytes C3 A9, becomes
      // %C3%A9. The mask keeps the index within 0 to 15 even where char is signed.
      escaped += {'%', kHex[(c >> 4) & 15], kHex[c & 15]};
    }
  }
  return escaped;
}
