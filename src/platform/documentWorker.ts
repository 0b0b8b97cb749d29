// Reads PDF files beside the app, also in the oldest browsers.
import './older'
import 'pdfjs-dist/legacy/build/pdf.worker.mjs'
