// The client's WebSocket beside one of Boost.Beast that is used the same way: a thread for the
// socket, and a queue that the frame drains. Both talk to the same server over loopback.
#include <utility>  // which Boost's coroutines forget

#include <benchmark/benchmark.h>

#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>
#include <fstream>
#include <thread>

#include "engine/platform/TrustedRoots.h"
#include "net/websocket/WebSocket.h"
#include "world/WebSocketServer.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::ip::tcp;

// 65,536 bytes. The server also tells the long messages by exactly this size.
constexpr std::size_t kLarge = 64 << 10;

/// Sends back what is short, and counts what is long. A number asks for so many long messages.
std::unique_ptr<WebSocketServer> Serve(const Certificate* certificate) {
  WebSocketServer::Settings settings;
  if (certificate) settings.certificate = *certificate;
  settings.received = [](const WebSocketServer::Session& session, std::string message, bool) {
    if (message.size() == kLarge) return;
    // Text that doesn't start with a number gives 0 and is sent back, like "done"; "100" is
    // answered with 100 long messages.
    int count = std::atoi(message.c_str());
    for (int i = 0; i < count; ++i) session->Send(std::string(kLarge, 'x'));
    if (count == 0) session->Send(std::move(message));
  };
  return std::make_unique<WebSocketServer>(std::move(settings));
}

// Calls Update without a pause in place of a frame, so that the measured time has no waiting for
// the next frame in it.
class OurClient {
 public:
  explicit OurClient(const std::string& url) : socket_(url, "chat") {
    socket_.OnMessage += {kNoOwner, [this](ByteBuffer& message) { bytes_ += message.size(); }};
    socket_.Connect(WebSocket::AddressType::IPv4);
    while (socket_.ConnectionState() != WebSocket::State::Connected) socket_.Update();
  }
  void Send(std::string_view message) { socket_.Send(ByteBuffer(message)); }
  void Receive(std::size_t bytes) {
    // Starts from zero at each call, so a caller asks for the bytes of the answers to what it has
    // just sent.
    for (bytes_ = 0; bytes_ < bytes;) socket_.Update();
  }

 private:
  WebSocket socket_;
  std::size_t bytes_ = 0;
};

// Stream is the plain TCP socket or the TLS stream over it; what differs between them is decided
// at compile time.
template <class Stream>
class BeastClient {
 public:
  explicit BeastClient(const std::string& url) {
    tls_.set_verify_mode(asio::ssl::verify_none);
    tcp::socket& tcp = beast::get_lowest_layer(socket_);
    // Takes what follows the last colon, so the URL has to end with its port: one that ends in
    // ":4433" gives "4433".
    std::string port = url.substr(url.rfind(':') + 1);
    asio::connect(tcp, tcp::resolver(context_).resolve("127.0.0.1", port));
    // Otherwise the system may hold a short message back to join it with later ones, which would
    // spoil the round trips.
    tcp.set_option(tcp::no_delay(true));
    // TLS has to stand before the WebSocket handshake goes through it. A plain socket has no such
    // handshake, so this must be `if constexpr` to compile.
    if constexpr (!std::is_same_v<Stream, tcp::socket>) {
      socket_.next_layer().handshake(asio::ssl::stream_base::client);
    }
    socket_.handshake("localhost", "/");
    socket_.binary(true);
    // Room for a whole long message, which is sent as one frame since it isn't fragmented.
    socket_.write_buffer_bytes(kLarge);
    socket_.auto_fragment(false);
    // Comes before the thread, as run() returns at once if there is nothing to do. From then on a
    // pending read keeps it going.
    Read();
    thread_ = std::thread([this] { context_.run(); });
  }
  ~BeastClient() {
    // The thread uses the other members, so it has to end before they are destroyed.
    context_.stop();
    thread_.join();
  }

  void Send(std::string_view message) {
    // The queue and the socket are used on the socket's thread alone once it runs, so they need no
    // lock. The text is copied, as the view may not last until then.
    asio::post(context_, [this, message = std::string(message)]() mutable {
      unsent_.push_back(std::move(message));
      // More than one means that a write is under way, and its completion goes on with the rest.
      if (unsent_.size() == 1) Write();
    });
  }
  void Receive(std::size_t bytes) {
    for (std::size_t received = 0; received < bytes;) {
      std::vector<beast::flat_buffer> messages;
      {
        std::lock_guard lock(mutex_);
        // Takes the whole batch at once, so that the lock is held for a moment only.
        messages.swap(received_);
      }
      for (const beast::flat_buffer& message : messages) received += message.size();
    }
  }

 private:
  void Write() {
    // Beast allows one write at a time, and the text must stay in place until it is done. Adding
    // to the end of a deque doesn't move the front.
    socket_.async_write(asio::buffer(unsent_.front()), [this](beast::error_code, std::size_t) {
      unsent_.pop_front();
      if (!unsent_.empty()) Write();
    });
  }
  void Read() {
    socket_.async_read(message_, [this](beast::error_code error, std::size_t) {
      if (error) return;
      {
        std::lock_guard lock(mutex_);
        // Leaves an empty buffer behind; otherwise the next message would be appended to this one.
        received_.push_back(std::exchange(message_, {}));
      }
      Read();
    });
  }

  static websocket::stream<Stream> Make(asio::io_context& context, asio::ssl::context& tls) {
    if constexpr (std::is_same_v<Stream, tcp::socket>) {
      return websocket::stream<Stream>(context);
    } else {
      return websocket::stream<Stream>(context, tls);
    }
  }

  asio::io_context context_{1};
  asio::ssl::context tls_{asio::ssl::context::tls_client};
  // Is made from the two members above, so it has to be declared after them.
  websocket::stream<Stream> socket_ = Make(context_, tls_);
  std::deque<std::string> unsent_;
  beast::flat_buffer message_;
  std::mutex mutex_;
  std::vector<beast::flat_buffer> received_;
  std::thread thread_;
};

template <class Client>
void RoundTrip(benchmark::State& state, const Certificate* certificate) {
  // Declared before the client, so that the client is gone before the server is.
  auto server = Serve(certificate);
  Client client(server->Url());
  std::string message(40, 'x');
  for (auto _ : state) {
    client.Send(message);
    client.Receive(message.size());
  }
}

template <class Client>
void Receive64K(benchmark::State& state, const Certificate* certificate) {
  auto server = Serve(certificate);
  Client client(server->Url());
  for (auto _ : state) {
    client.Send("100");
    // 100 × 65,536 = 6,553,600 bytes for each request.
    client.Receive(100 * kLarge);
  }
  state.SetBytesProcessed(state.iterations() * 100 * kLarge);
}

template <class Client>
void Send64K(benchmark::State& state, const Certificate* certificate) {
  auto server = Serve(certificate);
  Client client(server->Url());
  std::string message(kLarge, 'x');
  for (auto _ : state) {
    for (int i = 0; i < 100; ++i) client.Send(message);
    // The server swallows long messages, but sends this one back. As messages keep their order,
    // its four bytes arrive after the server has received all 100.
    client.Send("done");
    client.Receive(4);
  }
  state.SetBytesProcessed(state.iterations() * 100 * kLarge);
}

template <class Stream>
void Compare(const std::string& name, const Certificate* certificate) {
  auto add = [&](const std::string& what, auto beast, auto ours) {
    // Real time, because much of the work is done on other threads, whose processor time wouldn't
    // be counted.
    benchmark::RegisterBenchmark((name + what + "/Beast").c_str(), beast, certificate)
        ->UseRealTime();
    benchmark::RegisterBenchmark((name + what + "/Ours").c_str(), ours, certificate)->UseRealTime();
  };
  add("RoundTrip", RoundTrip<BeastClient<Stream>>, RoundTrip<OurClient>);
  add("Receive64K", Receive64K<BeastClient<Stream>>, Receive64K<OurClient>);
  add("Send64K", Send64K<BeastClient<Stream>>, Send64K<OurClient>);
}

}  // namespace

int main(int argc, char** argv) {
  Certificate certificate = Certificate::Make();
  std::string file = std::filesystem::temp_directory_path() / "websocket-benchmark.pem";
  std::ofstream(file) << certificate.certificate;
  // Lets our client accept the certificate made above, so it has to be set before the benchmarks
  // connect. The file is complete by now, since its stream was a temporary.
  TrustedRoots::additional = file;

  Compare<tcp::socket>("Plain", nullptr);
  Compare<beast::ssl_stream<tcp::socket>>("Secure", &certificate);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
