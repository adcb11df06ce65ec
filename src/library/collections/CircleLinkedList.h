#pragma once
// CircleLinkedList is a ring of nodes with a head and a tail. Walk it by Next and Previous, which never end; a single
// node is its own neighbour.

#include <list>

template <class T> struct CircleLinkedNode {
  T Value;
  CircleLinkedNode* Next = nullptr;
  CircleLinkedNode* Previous = nullptr;
};

template <class T> class CircleLinkedList {
 public:
  using Node = CircleLinkedNode<T>;

  CircleLinkedList() = default;
  CircleLinkedList(const CircleLinkedList&) = delete;
  CircleLinkedList& operator=(const CircleLinkedList&) = delete;

  Node* headNode() const { return head_; }
  Node* tailNode() const { return head_ ? head_->Previous : nullptr; }
  int Count() const { return static_cast<int>(nodes_.size()); }

  // Behind the tail.
  Node* Add(T value) {
    if (head_) return Link(head_, std::move(value));
    head_ = &nodes_.emplace_back(Node{std::move(value)});
    return head_->Next = head_->Previous = head_;
  }
  // Behind the tail, the new node is the tail; before the head, it is the head.
  Node* InsertNext(Node* node, T value) { return Link(node->Next, std::move(value)); }
  Node* InsertPrevious(Node* node, T value) {
    auto* added = Link(node, std::move(value));
    if (node == head_) head_ = added;
    return added;
  }
  void Remove(Node* node) {
    if (!node) return;
    if (node == head_) head_ = node->Next == node ? nullptr : node->Next;
    node->Previous->Next = node->Next;
    node->Next->Previous = node->Previous;
    nodes_.remove_if([node](const Node& owned) { return &owned == node; });
  }
  // Counted from the head; none beyond the last.
  Node* operator[](int index) const {
    if (index < 0 || index >= Count()) return nullptr;
    auto* node = head_;
    for (; index > 0; --index) node = node->Next;
    return node;
  }

 private:
  Node* Link(Node* next, T value) {
    auto* added = &nodes_.emplace_back(Node{std::move(value), next, next->Previous});
    next->Previous->Next = added;
    return next->Previous = added;
  }
  std::list<Node> nodes_;  // owns them; the ring alone has an order
  Node* head_ = nullptr;
};
