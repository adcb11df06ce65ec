/*
 * Runs requests through libcurl on one background thread and hands their results to the main
 * thread. Send makes a Job from the request and passes it to the Worker, whose loop drives
 * libcurl; libcurl's callbacks store status, headers and body in the Job under its mutex. Update
 * carries them over into the HttpRequest and calls onData and onDone, so the worker never touches
 * an HttpRequest. Both threads hold a Job by shared_ptr, and it lives until the last of them lets
 * go. To stop one, the main thread sets its dropped flag and wakes the worker.
 */
#include "engine/io/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <cctype>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/scene/Engine.h"

namespace engine {

namespace {

// A request on its way. The worker thread has the handle and writes what comes; the main thread collects it.
struct Job {
  explicit Job(const HttpRequest& request);
  // libcurl keeps pointers to this Job and into its body, so it must neither move nor be copied.
  Job(const Job&) = delete;
  Job& operator=(const Job&) = delete;
  ~Job() {
    curl_slist_free_all(headers);
    if (handle) curl_easy_cleanup(handle);
  }

  const std::string body;
  // After the constructor only TakeData on the worker thread uses it, so it needs no lock.
  std::size_t room;  // for what is still to come of the reply
  CURL* handle = curl_easy_init();
  curl_slist* headers = nullptr;
  std::atomic<bool> dropped = false;

  struct News {
    int status = 0;
    HttpRequest::Headers headers;
    HttpRequest::State state = HttpRequest::Queued;
    std::string error;
  };
  std::mutex mutex;  // for what follows
  std::condition_variable ended;
  News news;
  std::string data;
};

// Returning less than was offered makes libcurl end the transfer with CURLE_WRITE_ERROR. With room
// for 10 bytes, a first piece of 6 leaves 4, and a second piece of 6 is refused whole.
std::size_t TakeData(const char* data, std::size_t one, std::size_t count, void* context) {
  auto& job = *static_cast<Job*>(context);
  if (job.dropped || one * count > job.room) return 0;
  job.room -= one * count;
  std::lock_guard lock(job.mutex);
  job.data.append(data, one * count);
  return one * count;
}

// Gets one header line per call. "X-Count: 12\r\n" is stored as "x-count" and "12": after the
// colon comes " 12\r\n", where first is 1 and last is 2, which makes two characters.
std::size_t TakeHeader(const char* data, std::size_t one, std::size_t count, void* context) {
  auto& job = *static_cast<Job*>(context);
  std::string_view line(data, one * count);
  std::lock_guard lock(job.mutex);
  if (line.starts_with("HTTP/")) {  // a reply begins, perhaps after a redirect
    long status = 0;
    curl_easy_getinfo(job.handle, CURLINFO_RESPONSE_CODE, &status);
    job.news.status = static_cast<int>(status);
    // Otherwise the headers of a redirect would stay among those of the reply it led to.
    job.news.headers.clear();
  } else if (const auto colon = line.find(':'); colon != line.npos) {
    std::string name(line.substr(0, colon));
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    auto value = line.substr(colon + 1);
    const auto first = value.find_first_not_of(" \t"), last = value.find_last_not_of(" \t\r\n");
    job.news.headers.emplace_back(std::move(name), first == value.npos ? "" : value.substr(first, last - first + 1));
  }
  return one * count;
}

Job::Job(const HttpRequest& request) : body(request.body), room(request.onData ? SIZE_MAX : request.longestReply) {
  auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
  set(CURLOPT_URL, request.url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, request.followRedirects ? 1L : 0L);
  set(CURLOPT_MAXREDIRS, 10L);
  if (request.url.starts_with("http://127.0.0.1:")) set(CURLOPT_PROXY, "");  // whatever the environment names
  // A User-Agent among the request's own headers takes the place of this one.
  if (!Http::userAgent.empty()) set(CURLOPT_USERAGENT, Http::userAgent.c_str());
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.connectSeconds * 1000));
  set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.totalSeconds * 1000));
  set(CURLOPT_WRITEFUNCTION, &TakeData);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, &TakeHeader);
  set(CURLOPT_HEADERDATA, this);
  // When a kept connection ends before the reply, the request is sent again by itself. One that changes something on
  // the server must reach it at most once, and so has a connection of its own.
  const bool onlyAsks = request.method == "GET" || request.method == "HEAD";
  set(CURLOPT_FRESH_CONNECT, onlyAsks ? 0L : 1L);
  set(CURLOPT_FORBID_REUSE, onlyAsks ? 0L : 1L);

  // libcurl doesn't copy what CURLOPT_POSTFIELDS points to, so it gets the Job's own body, which
  // the caller can't change or free.
  if (!body.empty() || request.method == "POST") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    set(CURLOPT_POSTFIELDS, body.data());
    // A name with a colon and no value takes out a header that libcurl would add by itself. With
    // Expect it could hold back the body until the server agrees.
    headers = curl_slist_append(headers, "Expect:");
    const bool typed = std::ranges::any_of(
        request.headers, [](auto& header) { return curl_strequal(header.first.c_str(), "content-type") != 0; });
    if (!typed) headers = curl_slist_append(headers, "Content-Type:");
  }
  // HEAD needs CURLOPT_NOBODY, since with the method's name alone libcurl would wait for a body
  // that never comes. GET without a body and POST with one are what libcurl sends anyway; any
  // other pair has to name its method.
  if (request.method == "HEAD")
    set(CURLOPT_NOBODY, 1L);
  else if (request.method != (body.empty() ? "GET" : "POST"))
    set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  // libcurl sends an empty header only when it is written as "Name;", because "Name:" would remove
  // it.
  for (auto& [name, value] : request.headers)
    headers = curl_slist_append(headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
  set(CURLOPT_HTTPHEADER, headers);
}

// The thread that talks to the network.
class Worker {
 public:
  // The first call starts the thread.
  static Worker& Get() {
    static Worker worker;
    return worker;
  }

  void Take(std::shared_ptr<Job> job) {
    {
      std::lock_guard lock(mutex_);
      fresh_.push_back(std::move(job));
    }
    Wake();
  }
  // May be called from any thread. If the worker isn't polling yet, its next poll returns at once,
  // so a Job queued just before isn't left lying for the 60 seconds.
  void Wake() { curl_multi_wakeup(multi_); }

 private:
  Worker() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Run(); });
  }
  // The thread must have ended before the multi handle it uses is cleaned up.
  ~Worker() {
    ending_ = true;
    Wake();
    thread_.join();
    curl_multi_cleanup(multi_);
  }

  // Each round takes in fresh Jobs, lets go of dropped ones, moves the transfers on, finishes
  // those that are done and then sleeps until the network, a timeout of libcurl or Wake has
  // something for it.
  void Run() {
    while (!ending_) {
      {
        std::lock_guard lock(mutex_);
        for (auto& job : fresh_) {
          {
            std::lock_guard newsLock(job->mutex);
            job->news.state = HttpRequest::Processing;
          }
          curl_multi_add_handle(multi_, job->handle);
          jobs_.push_back(std::move(job));
        }
        fresh_.clear();
      }
      std::erase_if(jobs_, [this](auto& job) {
        if (job->dropped) curl_multi_remove_handle(multi_, job->handle);
        return job->dropped.load();
      });
      int running = 0, left = 0;
      curl_multi_perform(multi_, &running);
      while (auto* message = curl_multi_info_read(multi_, &left))
        if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
      curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
    }
    // Letting go of a Job may clean up its handle, which has to leave the multi handle first.
    for (auto& job : jobs_) curl_multi_remove_handle(multi_, job->handle);
    jobs_.clear();
  }

  // Sets the final state and its error under one lock, so Update can't see one without the other.
  // Erasing comes last because it may destroy the Job.
  void Finish(CURL* handle, CURLcode result) {
    curl_multi_remove_handle(multi_, handle);
    const auto found = std::ranges::find(jobs_, handle, [](auto& job) { return job->handle; });
    auto& job = **found;
    {
      std::lock_guard lock(job.mutex);
      // This time stays 0 until the connection is ready for the request, which tells a timeout
      // while connecting from one while waiting for the reply.
      double connected = 0;
      curl_easy_getinfo(handle, CURLINFO_PRETRANSFER_TIME, &connected);
      job.news.state = HttpRequest::Error;
      if (result == CURLE_OK) job.news.state = HttpRequest::Finished;
      if (result == CURLE_OPERATION_TIMEDOUT)
        job.news.state = connected == 0 ? HttpRequest::ConnectionTimedOut : HttpRequest::TimedOut;
      if (result != CURLE_OK)
        job.news.error = result == CURLE_WRITE_ERROR ? "the reply is too long" : curl_easy_strerror(result);
    }
    job.ended.notify_all();
    jobs_.erase(found);
  }

  CURLM* multi_ = nullptr;
  std::thread thread_;
  std::atomic<bool> ending_ = false;
  std::mutex mutex_;  // for the fresh ones
  std::vector<std::shared_ptr<Job>> fresh_, jobs_;
};

struct Sent {
  std::shared_ptr<HttpRequest> request;
  std::shared_ptr<Job> job;
};
std::vector<Sent> sent;

// The length 3 makes the zero byte part of the set; without it the view would end before it.
bool HasLineBreak(std::string_view text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; }

}  // namespace

std::string HttpRequest::Header(std::string_view lowerName) const {
  for (auto header = replyHeaders.rbegin(); header != replyHeaders.rend(); ++header)
    if (header->first == lowerName) return header->second;
  return "";
}

// onSend comes first, so what a listener changes in the request still goes into the Job. A request
// with a broken header never reaches the worker; its Job is born ended, and Update reports it like
// any other.
void Http::Send(std::shared_ptr<HttpRequest> request) {
  onSend(*request);
  // Sent again, it forgets the first time, even if that is still under way.
  Abort(request);
  std::erase_if(sent, [&](const Sent& other) { return other.request == request; });
  request->reply.clear();
  request->state = HttpRequest::Queued;
  auto job = std::make_shared<Job>(*request);
  // Whoever could put a line break into a header could write headers of their own.
  const bool broken = HasLineBreak(request->method) || std::ranges::any_of(request->headers, [](auto& header) {
                        return HasLineBreak(header.first) || HasLineBreak(header.second);
                      });
  if (broken)
    job->news = {.state = HttpRequest::Error, .error = "a header holds a line break"};
  else
    Worker::Get().Take(job);
  sent.push_back({std::move(request), std::move(job)});
}

void Http::Abort(const std::shared_ptr<HttpRequest>& request) {
  for (auto& [known, job] : sent) {
    if (known != request) continue;
    job->dropped = true;
    Worker::Get().Wake();
  }
}

// Goes through a copy, because callbacks may send or abort requests and so change the list. Each
// Job is locked only while its news is copied and its data swapped out, not during callbacks.
void Http::Update() {
  for (auto& [request, job] : std::vector(sent)) {
    // Compares Jobs and not requests, since a request that was sent again is still in the list,
    // but with a new Job.
    if (std::ranges::count(sent, job, &Sent::job) == 0) continue;  // sent again by a callback
    Job::News news;
    std::string data;
    {
      std::unique_lock lock(job->mutex);
      while (waitsForReplies && !job->dropped && job->news.state <= HttpRequest::Processing) job->ended.wait(lock);
      news = job->news;
      std::swap(data, job->data);
    }
    // Dropping wins over whatever the worker reported, including the write error that TakeData
    // causes for a dropped Job.
    if (job->dropped) {
      news.state = HttpRequest::Aborted;
      data.clear();
    }
    request->status = news.status;
    request->replyHeaders = std::move(news.headers);
    if (!request->onData)
      request->reply += data;
    else if (!data.empty())
      Guarded(request->url, [&, &request = request] { request->onData(*request, data); });
    request->state = news.state;
    request->error = std::move(news.error);
    if (news.state <= HttpRequest::Processing) continue;
    // Taken out before onDone, so that a callback can send the same request again and the new
    // entry stays.
    std::erase_if(sent, [&job = job](const Sent& other) { return other.job == job; });
    Guarded(request->url, [&request = request] { request->onDone(*request); });
  }
}

void Http::Reset() {
  for (auto& [request, job] : sent) job->dropped = true;
  // With nothing sent, Worker::Get might start the thread just to wake it.
  if (!sent.empty()) Worker::Get().Wake();
  sent.clear();
}

}  // namespace engine
