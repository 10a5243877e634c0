// Only in pages served while the secure store is to fail. Every attempt to open it asks anew, so that a retry can work.
(() => {
  const { open } = IDBFactory.prototype;
  IDBFactory.prototype.open = function (name, version) {
    if (name === 'quillspire.secure') {
      const question = new XMLHttpRequest();
      question.open('POST', '/__control/secureStoreWorks', false);
      question.send();
      if (question.responseText === 'false') throw new Error('The secure store fails on request.');
    }
    return open.call(this, name, version);
  };
})();
