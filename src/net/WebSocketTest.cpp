/*
 * Tests WebSocket against a small TLS server in the same process, which answers the handshake by
 * hand and sends one frame. The server writes its certificate to a file, and a test makes the
 * client accept it by naming that file in SSL_CERT_FILE. Without that the connection must be
 * refused. FirstNews polls for the outcome, since the client works on a thread of its own.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "framework/text/Sha1.h"
#include "net/WebSocket.h"

namespace {

// Speaks TLS with a certificate of its own making, and greets every socket with the frame "hi".
class SecureServer {
 public:
  SecureServer() {
    // Writing to a peer that has gone would otherwise kill the whole test process.
    std::signal(SIGPIPE, SIG_IGN);
    MakeCertificate();
    // Port 0 lets the system pick a free one; getsockname reads it back for the address.
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener_, 16);
    url = "https://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
    thread_ = std::thread([this] {
      // Its threads are joined when the accept loop ends, so joining thread_ waits for every talk
      // too.
      std::vector<std::jthread> talks;
      for (int peer; (peer = accept(listener_, nullptr, nullptr)) >= 0;)
        talks.emplace_back([this, peer] { Talk(peer); });
    });
  }
  ~SecureServer() {
    // Makes the blocked accept fail, which ends the loop. The talks end when their clients go, so
    // a test must declare its server before its sockets.
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
    SSL_CTX_free(tls_);
    unlink(certificateFile.c_str());
  }

  std::string url;
  // The process id keeps test runs side by side from overwriting each other's file.
  const std::string certificateFile = testing::TempDir() + "certificate" + std::to_string(getpid());

 private:
  void MakeCertificate() {
    auto* key = EVP_EC_gen("P-256");
    auto* certificate = X509_new();
    auto* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    // Issuer and subject are the same: the certificate signs itself, so it is accepted only where
    // it is trusted by name.
    X509_set_issuer_name(certificate, name);
    X509_set_version(certificate, X509_VERSION_3);
    // The client connects by address, so the certificate must name that address.
    auto* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate, address, -1);
    // Valid from a minute ago until an hour from now.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_sign(certificate, key, EVP_sha256());
    SSL_CTX_use_certificate(tls_, certificate);
    SSL_CTX_use_PrivateKey(tls_, key);
    auto* file = BIO_new_file(certificateFile.c_str(), "w");
    PEM_write_bio_X509(file, certificate);
    BIO_free(file);
    // The TLS context holds references of its own, so these can be released.
    X509_EXTENSION_free(address);
    X509_free(certificate);
    EVP_PKEY_free(key);
  }

  void Talk(int peer) {
    auto* line = SSL_new(tls_);
    SSL_set_fd(line, peer);
    // Zeroed and read one byte short, so the text always ends in a null.
    char request[4096] = {};
    if (SSL_accept(line) == 1 && SSL_read(line, request, sizeof request - 1) > 0) {
      constexpr std::string_view kKeyHeader = "Sec-WebSocket-Key: ";
      const std::string_view text(request);
      // The key is 16 bytes in base64, which makes 24 characters.
      const std::string key(text.substr(text.find(kKeyHeader) + kKeyHeader.size(), 24));
      // The reply proves that the key was read, by hashing it with the fixed text of the WebSocket
      // standard. The frame follows in the same write: \x81 is a final text frame, \x02 its
      // length.
      const auto reply =
          "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
          "Sec-WebSocket-Accept: " +
          Sha1::Hash(key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11") + "\r\n\r\n\x81\x02hi";
      SSL_write(line, reply.data(), static_cast<int>(reply.size()));
      SSL_read(line, request, sizeof request);  // until the other side goes
    }
    SSL_free(line);
    close(peer);
  }

  SSL_CTX* tls_ = SSL_CTX_new(TLS_server_method());
  int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread_;
};

WebSocket::News FirstNews(WebSocket& socket) {
  // Gives up after some 20 seconds with empty news, which fails the checks of either test.
  for (int i = 0; i < 20'000; ++i) {
    if (auto news = socket.Collect(); news.ended || !news.frames.empty()) return news;
    usleep(1000);
  }
  return {};
}

TEST(WebSocket, TwoConnectAtOnceOverTlsPastAnyProxy) {
  SecureServer server;
  setenv("SSL_CERT_FILE", server.certificateFile.c_str(), 1);
  // A connection that went by this proxy would not reach the server.
  setenv("http_proxy", "http://127.0.0.1:9", 1);
  for (int round = 0; round < 10; ++round) {
    // Both handshakes overlap in the one shared thread. Each round closes its sockets, so the next
    // may find that thread running, stopping or gone.
    WebSocket both[] = {WebSocket(server.url), WebSocket(server.url)};
    for (auto& socket : both) {
      const auto news = FirstNews(socket);
      EXPECT_EQ(news.frames.size(), 1u) << news.reason;
    }
  }
  // Left in place, these would reach the next test, which needs the certificate to be unknown.
  unsetenv("http_proxy");
  unsetenv("SSL_CERT_FILE");
}

TEST(WebSocket, AnUnknownCertificateIsRefusedWithItsReason) {
  SecureServer server;
  WebSocket socket(server.url);
  const auto news = FirstNews(socket);
  EXPECT_TRUE(news.ended && news.frames.empty());
  EXPECT_NE(news.reason.find("cert"), std::string::npos) << news.reason;
}

}  // namespace
